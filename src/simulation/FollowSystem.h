#pragma once

#include "core/Coordinate.h"
#include "engine/OverlapWorld.h"
#include "simulation/ISyncedUpdatableSystem.h"

#include <vector>

namespace warren {

class FollowComponent;
class LevelEntity;

// Decides which enemies need attention in a tick, whom they chase, and lets them act. Its updates are skipped outside a
// round.
class FollowSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void SyncedUpdate() override;
    void ResetSystem() override;

    void TrackFollower(FollowComponent& follower);
    void UntrackFollower(FollowComponent& follower);

    // The entity looks about at the end of this tick. Nothing for one that doesn't follow.
    void QueueFollowerForUpdate(LevelEntity& follower);
    void DequeueFollowerFromUpdate(LevelEntity& follower);

    // Entering the cell has become harder or easier.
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

    // Only used within an update.
    std::vector<FollowComponent*> _updating;
    std::vector<ColliderId> _collidersInReach;
};

} // namespace warren
