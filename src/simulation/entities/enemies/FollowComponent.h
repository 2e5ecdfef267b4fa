#pragma once

#include "core/Pathfinder.h"
#include "engine/Event.h"
#include "engine/OverlapWorld.h"
#include "simulation/entities/LivingEntity.h"

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace warren {

class FollowSensor;
struct MoveOperation;

// Whom an enemy chases, on which path, and what it does along it. It prices the cells for its own path finder; the
// follow system decides when it looks for somebody, plans and acts.
class FollowComponent : public EntityComponent,
                        public IPathfinderDelegate,
                        public IEnvironmentAddListener,
                        public IEnvironmentRemoveListener,
                        public IRoundStartListener {
public:
    // From here on a cell counts as blocked.
    static constexpr int BlockedNodeCost = 100;
    static constexpr int AwayFromFollowerAddedNodeCost = 10;
    static constexpr int LastMoveFromTileAddedNodeCost = 5;

    std::string beginFollowSound;
    bool displayCosts = false; // of the cells around it, in debug builds

    LivingEntity entityToFollow;
    LivingEntity queuedEntityToFollow; // a candidate
    bool isFollowing = false;
    FollowSensor* followSensor = nullptr;

    static const Record<FollowComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.followComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;
    void OnRoundStart() override { QueueForUpdate(); }

    bool ShouldUseAI() const;
    bool ShouldFollow(const LevelEntity& other) const;
    void StartFollowing();
    void StopFollowing();

    // From the start cell to the target's; empty when there is none.
    std::span<const PathfinderNode> CurrentPath() const { return _path; }
    bool HasPath() const { return !_path.empty(); }
    std::optional<Coordinate> PathStartCoordinate() const;
    std::optional<Coordinate> PathEndCoordinate() const;
    // Whether the last search asked for the price of the cell.
    bool WasQueriedOnPath(Coordinate coordinate) const;
    void PopulatePath(Coordinate start, Coordinate end);
    void ClearPath();
    bool IsPathBlocked() const;

    bool CanWalkToCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override;
    int32_t CostForCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override;
    int32_t CostForCoordinate(Coordinate coordinate);
    // The same price, without a note that the path depends on it.
    int32_t CurrentCost(Coordinate coordinate);

    virtual void ExecuteActionForPath() = 0;

protected:
    virtual int32_t CostForEntity(const LevelEntity& other) const;
    virtual void OnFollowedEntityWillMove(const MoveOperation&) {}

    void RotateTo(Direction direction);
    // The first step of the path, when the follower still stands at its start.
    void MoveAlongPath();
    // Attacking, or resting.
    bool IsBusy() const;

private:
    // How far a follower looks, in cells along each axis.
    static constexpr int Reach = 5;
    static constexpr int Width = 2 * Reach + 1;
    static constexpr int32_t NotAsked = -1;

    void QueueForUpdate();
    bool IsInReach(Coordinate coordinate) const;
    int32_t PriceOf(Coordinate coordinate);
    int32_t ExtraPriceOf(Coordinate coordinate) const;
    bool IsOtherMoverProjectedCoordinate(Coordinate coordinate) const;

    // NotAsked, too, for a cell that the search could not reach; such a cell has no place.
    int32_t KnownPrice(Coordinate coordinate) const;
    std::optional<size_t> PlaceOfPrice(Coordinate coordinate) const;

    Pathfinder _pathfinder{*this};
    std::vector<PathfinderNode> _path;

    // Of the cells that the last search asked about, row by row around the cell where it began.
    std::array<int32_t, Width * Width> _prices{};
    Coordinate _searchStart;
    std::vector<ColliderId> _collidersOnCell; // only used while one is priced

    LivingEntity _watchedEntity;
    Subscription _watchedMoves;
};

} // namespace warren
