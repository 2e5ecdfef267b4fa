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

// Makes an enemy chase another entity: keeps the target and the path, and moves along it. Calculates the cost of each
// cell for the path finder. The follow system decides when to look for a target, plan and act.
class FollowComponent : public EntityComponent,
                        public IPathfinderDelegate,
                        public IEnvironmentAddListener,
                        public IEnvironmentRemoveListener,
                        public IRoundStartListener {
public:
    // Cells that cost at least this much count as blocked.
    static constexpr int BlockedNodeCost = 100;
    static constexpr int AwayFromFollowerAddedNodeCost = 10;
    static constexpr int LastMoveFromTileAddedNodeCost = 5;

    std::string beginFollowSound;
    bool displayCosts = false; // in debug builds, shows the costs of the cells around the follower

    LivingEntity entityToFollow;
    LivingEntity queuedEntityToFollow; // candidate for the next target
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

    // The path from the follower's cell to the target's cell. Empty if there is none.
    std::span<const PathfinderNode> CurrentPath() const { return _path; }
    bool HasPath() const { return !_path.empty(); }
    std::optional<Coordinate> PathStartCoordinate() const;
    std::optional<Coordinate> PathEndCoordinate() const;
    // Whether the last search needed the cost of this cell. If so, a change there may change the path.
    bool WasQueriedOnPath(Coordinate coordinate) const;
    void PopulatePath(Coordinate start, Coordinate end);
    void ClearPath();
    bool IsPathBlocked() const;

    bool CanWalkToCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override;
    int32_t CostForCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override;
    int32_t CostForCoordinate(Coordinate coordinate);
    // Returns the same as CostForCoordinate(), but doesn't record that the path depends on this cell.
    int32_t CurrentCost(Coordinate coordinate);

    virtual void ExecuteActionForPath() = 0;

protected:
    virtual int32_t CostForEntity(const LevelEntity& other) const;
    virtual void OnFollowedEntityWillMove(const MoveOperation&) {}

    void RotateTo(Direction direction);
    // Takes the first step of the path, if the follower still stands on the first cell of the path.
    void MoveAlongPath();
    // Whether the entity is attacking or cooling down.
    bool IsBusy() const;

private:
    // How far a follower looks, in cells along each axis.
    static constexpr int Reach = 5;
    static constexpr int Width = 2 * Reach + 1;
    static constexpr int32_t UnknownCost = -1;

    void QueueForUpdate();
    bool IsInReach(Coordinate coordinate) const;
    int32_t CalculateCost(Coordinate coordinate);
    int32_t CalculateExtraCost(Coordinate coordinate) const;
    bool IsOtherMoverProjectedCoordinate(Coordinate coordinate) const;

    // UnknownCost if the last search didn't need the cost of this cell.
    int32_t KnownCost(Coordinate coordinate) const;
    std::optional<size_t> CostIndexOf(Coordinate coordinate) const;

    Pathfinder _pathfinder{*this};
    std::vector<PathfinderNode> _path;

    // The costs that the last search needed, row by row, with the start of the search in the centre.
    std::array<int32_t, Width * Width> _costs{};
    Coordinate _searchStart;
    std::vector<ColliderId> _collidersOnCell; // buffer for CalculateCost(), reused to avoid allocations

    LivingEntity _watchedEntity;
    Subscription _watchedMoves;
};

} // namespace warren
