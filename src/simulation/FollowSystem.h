#pragma once

#include "core/Coordinate.h"
#include "engine/OverlapWorld.h"
#include "simulation/ISyncedUpdatableSystem.h"

#include <vector>

namespace warren {

class FollowComponent;
class LevelEntity;

// Decides which enemies act in a tick and which targets they chase, and lets them act. Only updated during a round.
class FollowSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    void TrackFollower(FollowComponent& follower);
    void UntrackFollower(FollowComponent& follower);

    // Lets the entity look for a target at the end of this tick. Does nothing if the entity doesn't follow others.
    void QueueFollowerForUpdate(LevelEntity& follower);
    void DequeueFollowerFromUpdate(LevelEntity& follower);

    // Call this when it has become harder or easier for followers to enter the cell.
    void QueueChangedFollowCostCoordinate(Coordinate coordinate);

private:
    void Queue(FollowComponent& follower);
    void QueueFollowersWithChangedPath();
    void QueueFollowersOnTheirWay();
    LevelEntity* NearestEntityToFollow(const FollowComponent& follower);
    void Step(FollowComponent& follower);
    void UpdateTarget(FollowComponent& follower);

    std::vector<FollowComponent*> _followers;
    std::vector<FollowComponent*> _queuedFollowers;
    std::vector<Coordinate> _changedCoordinates;

    // Buffers for SyncedUpdate(), reused to avoid allocations.
    std::vector<FollowComponent*> _updating;
    std::vector<ColliderId> _collidersInReach;
};

} // namespace warren
