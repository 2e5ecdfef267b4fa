/*
 * Turns new contacts of the sensor's collider into work for the follow system. An entity worth
 * following queues the follower for an update, while one that is no enemy is ignored in the
 * collision system and remembered. When the follower's charmable component reports a change,
 * ClearIgnoredFriendlyCollisions() listens again for the remembered entities that still exist.
 */
#include "simulation/entities/enemies/FollowSensor.h"

#include "simulation/CollisionSystem.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"

#include <algorithm>

namespace warren {

void FollowSensor::OnCreate() {
    mainCollider = GetComponent<ColliderComponent>();
    entity->charmableComponent->onIsAffectedChanged.AddForever(
        [this](bool, LevelEntity&) { ClearIgnoredFriendlyCollisions(); });
}

// Only clears the list: the overlap world forgets ignored contacts by itself when an entity leaves the level.
void FollowSensor::OnPool() {
    _ignoredFriends.clear();
}

bool FollowSensor::WantsContact(CollisionPhase phase, ColliderComponent& other) {
    return phase == CollisionPhase::Enter && other.entity != entity;
}

void FollowSensor::OnContact(CollisionPhase, LevelEntity& other) {
    // An enemy that ShouldFollow() rejects, for instance because it's destroyed, falls through
    // both branches and isn't ignored.
    if (entity->followComponent->ShouldFollow(other)) {
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
    } else if (!entity->charmableComponent->IsEnemy(&other)) {
        entity->environment->collisionSystem->IgnoreCollision(mainCollider, other.mainCollider);
        // Drops entries whose entity is gone, so that they don't pile up in the list.
        std::erase_if(_ignoredFriends, [](const LivingEntity& ignored) { return !ignored; });
        _ignoredFriends.emplace_back(&other);
    }
}

void FollowSensor::RemoveIgnoredFriendlyCollision(const LevelEntity* other) {
    if (!other || !entity->environment)
        return;
    entity->environment->collisionSystem->ListenForCollision(mainCollider, other->mainCollider);
    std::erase_if(_ignoredFriends, [other](const LivingEntity& ignored) { return ignored.Get() == other; });
}

void FollowSensor::ClearIgnoredFriendlyCollisions() {
    if (!entity->environment)
        return;
    for (const LivingEntity& ignored : _ignoredFriends) {
        const LevelEntity* other = ignored.Get();
        if (!other)
            continue;
        entity->environment->collisionSystem->ListenForCollision(mainCollider, other->mainCollider);
        // The friend's sensor may have ignored this follower in turn. The call takes this follower
        // off the friend's list and doesn't call back, so the list in this loop stays unchanged.
        if (other->followComponent)
            other->followComponent->followSensor->RemoveIgnoredFriendlyCollision(entity);
    }
    _ignoredFriends.clear();
}

} // namespace warren
