/*
 * Drops contacts with the spikes while their attack is inactive and brings them back when it
 * becomes active. WantsContact() refuses a contact and records its collider. The callback
 * installed in OnCreate() then hands each recorded collider back to the collision system and
 * empties the list.
 */
#include "simulation/entities/collision/SpikesCollisionComponent.h"

#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/enemies/SpikesAttackComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

#include <algorithm>

namespace warren {

void SpikesCollisionComponent::OnCreate() {
    CollisionComponent::OnCreate();
    _attack = GetComponent<SpikesAttackComponent>();
    _attack->onAttackActiveChanged = [this](bool isActive) {
        if (isActive)
            ClearIgnoredCollisions();
    };
}

void SpikesCollisionComponent::OnPool() {
    CollisionComponent::OnPool();
    _ignored.clear(); // the overlap world forgets ignored contacts by itself when the spikes leave the level
}

bool SpikesCollisionComponent::WantsContact(CollisionPhase phase, ColliderComponent& other) {
    // The end of a contact always passes, so a contact that began during an attack can still be
    // closed after it.
    if (phase == CollisionPhase::Exit || _attack->IsAttackActive())
        return true;
    entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, &other);
    // A collider may be refused more than once, but is stored once, so that
    // ClearIgnoredCollisions() hands it back once.
    if (std::ranges::find(_ignored, &other) == _ignored.end())
        _ignored.push_back(&other);
    return false;
}

void SpikesCollisionComponent::ClearIgnoredCollisions() {
    for (const ColliderComponent* other : _ignored)
        entity->environment->collisionSystem->ListenForCollision(entity->mainCollider, other);
    _ignored.clear();
}

bool SpikesCollisionComponent::ShouldRecoilCollidingEntity(LevelEntity& other) const {
    using GroundedComponentExtensions::GroundEntityToCenterTo;
    const LevelEntity* ground = GroundEntityToCenterTo(entity, false);
    // An entity centred on the same ground as the spikes doesn't recoil. If the spikes have no
    // ground, the base class decides alone.
    return !(ground && ground == GroundEntityToCenterTo(&other, false)) &&
           CollisionComponent::ShouldRecoilCollidingEntity(other);
}

} // namespace warren
