#pragma once

#include "core/Pathfinder.h"
#include "engine/Event.h"
#include "entities/EntityComponent.h"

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
                        public IEnvironmentRemoveListener {
public:
    // From here on a cell counts as blocked.
    static constexpr int BlockedNodeCost = 100;
    static constexpr int AwayFromFollowerAddedNodeCost = 10;
    static constexpr int LastMoveFromTileAddedNodeCost = 5;

    std::string beginFollowSound;

    LevelEntity* entityToFollow = nullptr;
    LevelEntity* queuedEntityToFollow = nullptr; // a candidate
    bool isFollowing = false;
    FollowSensor* followSensor = nullptr;

    static const Record<FollowComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override;
    void OnCreate() override;
    void OnPool() override;
    void OnEnvironmentDidAdd(LevelEnvironment& environment) override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    bool ShouldUseAI() const;
    bool ShouldFollow(const LevelEntity& other) const;
    void StartFollowing();
    void StopFollowing();

    // From the start cell to the target's; empty when there is none.
    std::span<const PathfinderNode> Path() const { return _path; }
    bool HasPath() const { return !_path.empty(); }
    std::optional<Coordinate> PathStartCoordinate() const;
    std::optional<Coordinate> PathEndCoordinate() const;
    // Whether the last search asked for the price of the cell.
    bool WasQueriedOnPath(Coordinate coordinate) const;
    bool ShouldPopulatePath() const;
    void PopulatePath(Coordinate start, Coordinate end);
    void ClearPath();
    bool IsPathBlocked() const;

    bool CanWalkToCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override;
    int32_t CostForCoordinate(const Pathfinder& pathfinder, Coordinate coordinate) override;
    int32_t CostForCoordinate(Coordinate coordinate);

    virtual void ExecuteActionForPath() = 0;

protected:
    virtual int32_t CostForEntity(const LevelEntity& other) const;
    virtual void OnFollowedEntityWillMove(MoveOperation&) {}

    void RotateTo(Direction direction);

private:
    int32_t ExtraCostForCoordinate(Coordinate coordinate) const;
    bool HasStandingGround(Coordinate coordinate) const;
    bool IsOtherMoverProjectedCoordinate(Coordinate coordinate) const;

    Pathfinder _pathfinder{*this};
    std::vector<PathfinderNode> _path;
    Subscription _followedEntityMoves;
};

} // namespace warren
