/*
 * Runs the chase in three steps per tick: collect who acts, propose a target for each, then let
 * them act. Followers get into `_queuedFollowers` by request or through the two scans at the start
 * of SyncedUpdate(). NearestEntityToFollow() only proposes a target, UpdateTarget() decides
 * whether to take it, and Step() finds a path and acts on it. The queue and the changed cells are
 * cleared after each update.
 */
#include "simulation/FollowSystem.h"

#include "level/GameState.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <limits>

namespace warren {

// Stops the updates until the round starts, because enemies must not move before. The updates are still on if the
// previous round never ended.
void FollowSystem::ResetSystem() {
    skipUpdates = true;
    _queuedFollowers.clear();
    _changedCoordinates.clear();
}

void FollowSystem::TrackFollower(FollowComponent& follower) {
    _followers.push_back(&follower);
}

void FollowSystem::UntrackFollower(FollowComponent& follower) {
    // Both lists hold plain pointers, so a follower that goes away must be erased from both.
    std::erase(_followers, &follower);
    std::erase(_queuedFollowers, &follower);
}

// Ignores entities that aren't tracked: an entity that is leaving the level may still call this.
void FollowSystem::QueueFollowerForUpdate(LevelEntity& follower) {
    // Without a follow component, the pointer is null and never in the list, so nothing is
    // dereferenced.
    if (std::ranges::find(_followers, follower.followComponent) != _followers.end())
        Queue(*follower.followComponent);
}

void FollowSystem::DequeueFollowerFromUpdate(LevelEntity& follower) {
    std::erase(_queuedFollowers, follower.followComponent);
}

void FollowSystem::QueueChangedFollowCostCoordinate(Coordinate coordinate) {
    _changedCoordinates.push_back(coordinate);
}

void FollowSystem::Queue(FollowComponent& follower) {
    // Keeps a follower from acting twice when it is queued more than once in a tick.
    if (std::ranges::find(_queuedFollowers, &follower) == _queuedFollowers.end())
        _queuedFollowers.push_back(&follower);
}

void FollowSystem::SyncedUpdate() {
    QueueFollowersWithChangedPath();
    QueueFollowersOnTheirWay();

    // Sorted by position, so that the order of the requests doesn't matter.
    _updating = _queuedFollowers;
    std::erase_if(_updating, [](const FollowComponent* follower) { return !follower->entity->IsInEnvironment(); });
    std::ranges::sort(_updating, [](const FollowComponent* a, const FollowComponent* b) {
        return PrecedesByCoordinate(*a->entity, *b->entity);
    });
    // All proposals are made before anyone acts, so that no choice depends on another follower's
    // step.
    for (FollowComponent* follower : _updating)
        follower->queuedEntityToFollow = NearestEntityToFollow(*follower);
    if (environment.gameState->isRoundActive) {
        for (FollowComponent* follower : _updating)
            Step(*follower);
    }
    _queuedFollowers.clear();
    _changedCoordinates.clear();
}

void FollowSystem::QueueFollowersWithChangedPath() {
    if (_changedCoordinates.empty())
        return;
    for (FollowComponent* follower : _followers) {
        // Only blocked followers are concerned, and only if their path search asked about a
        // changed cell. If it asked about (3,2) and (4,2), a change at (4,2) wakes the follower,
        // but one at (7,7) doesn't.
        const bool isConcerned =
            follower->IsPathBlocked() && std::ranges::any_of(_changedCoordinates, [follower](Coordinate coordinate) {
                return follower->WasQueriedOnPath(coordinate);
            });
        if (!isConcerned)
            continue;
        follower->ClearPath();
        // With no target set, UpdateTarget() can accept the same entity again.
        follower->entityToFollow = {};
        Queue(*follower);
    }
}

void FollowSystem::QueueFollowersOnTheirWay() {
    for (FollowComponent* follower : _followers) {
        if (follower->HasPath() && !MovementComponentExtensions::CurrentMoveOperation(follower->entity) &&
            !follower->IsPathBlocked())
            Queue(*follower);
    }
}

// Returns null if nothing to follow is near, or if the follower should keep its current target.
LevelEntity* FollowSystem::NearestEntityToFollow(const FollowComponent& follower) {
    environment.overlapWorld.FindTouching(follower.followSensor->mainCollider->Id(), _collidersInReach,
                                          ColliderLayer::BodyMask);
    // The old target of a blocked follower gets no preference and competes by distance like the
    // others.
    const LevelEntity* current = follower.IsPathBlocked() ? nullptr : follower.entityToFollow.Get();
    LevelEntity* nearest = nullptr;
    float nearestDistance = std::numeric_limits<float>::max();
    for (const ColliderId collider : _collidersInReach) {
        LevelEntity* other = environment.GetEntity(collider);
        if (other == follower.entity || !follower.ShouldFollow(*other))
            continue;
        // The current target is kept while it is in reach: at distance 3, it wins even over
        // another entity at distance 1.
        if (other == current)
            return nullptr;
        const float distance = follower.entity->DistanceTo(*other);
        if (distance < nearestDistance) {
            nearest = other;
            nearestDistance = distance;
        }
    }
    return nearest;
}

void FollowSystem::Step(FollowComponent& follower) {
    LevelEntity& entity = *follower.entity;
    if (!entity.environment || entity.skeletonAnimationComponent->isSpawning || !follower.ShouldUseAI())
        return;

    UpdateTarget(follower);
    const LevelEntity* target = follower.entityToFollow.Get();
    if (!target || entity.movementComponent->queuedMoveOperation)
        return;

    follower.StartFollowing();
    // An earlier path is used until it is cleared. The search may find none, hence the second
    // check.
    if (!follower.HasPath())
        follower.PopulatePath(*NearestCoordinate(&entity), *NearestCoordinate(target));
    if (follower.HasPath())
        follower.ExecuteActionForPath();
}

void FollowSystem::UpdateTarget(FollowComponent& follower) {
    const LevelEntity* target = follower.entityToFollow.Get();
    LevelEntity* candidate = follower.queuedEntityToFollow.Get();
    if (candidate && candidate != target && follower.ShouldFollow(*candidate)) {
        follower.entityToFollow = candidate;
        follower.queuedEntityToFollow = {};
    } else if (!target || !follower.ShouldFollow(*target)) {
        follower.StopFollowing();
    } else if (follower.PathStartCoordinate() != NearestCoordinate(follower.entity) ||
               follower.PathEndCoordinate() != NearestCoordinate(target)) {
        // The path no longer joins the two entities. If it leads from (2,3) to (5,3) and the
        // target is now at (5,4), it is dropped, and Step() searches again.
        follower.ClearPath();
    }
}

} // namespace warren
