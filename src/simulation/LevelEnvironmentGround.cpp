/*
 * Settles entities on the ground below them, detaches them when they leave, and answers which
 * entity is at a position or in a cell. Settling uses the same ground search as other callers. On
 * removal, listeners, links, attacks and ground let go of the entity before it is unregistered, so
 * they can still look it up.
 */
#include "simulation/AttackSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/items/LinkableComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <algorithm>
#include <utility>

namespace warren {

// What stands on no ground falls at once when it can move; anything else stays, in the middle of its tile.
void LevelEnvironment::SettleIntoLevel(LevelEntity& entity) {
    const Vector2 position = entity.WorldCenter();
    if (entity.movementComponent)
        entity.movementComponent->SetCurrentLanding(moveLandingProjector->MoveLandingForEntity(entity, position, 0));
    // Grounding is tried first. Only an entity that finds no ground to centre on reaches the
    // falling and easing below.
    if (entity.groundedComponent) {
        LevelEntity* ground = GroundEntityAtPosition(position);
        if (!DestroyComponentExtensions::IsDestroyed(ground))
            entity.groundedComponent->GroundTo(ground);
    }
    if (GroundedComponentExtensions::GroundEntityToCenterTo(&entity, false))
        return;

    // Movement takes precedence: an entity that has both components falls and isn't eased.
    if (entity.movementComponent)
        entity.movementComponent->HandleOffGroundInteraction();
    else if (entity.easingComponent && !entity.easingComponent->preventEaseOnAdd)
        EasingComponentExtensions::QueueEaseIntoNearestCoordinate(entity);
}

void LevelEnvironment::RemoveEntityWithoutDestroy(LevelEntity& entity) {
    onEntityRemoved.Raise(entity);
    for (EntityComponent* component : entity.components) {
        // Components of another owner stay in the level, so they get no notice.
        if (&component->Owner() != &entity.Owner())
            continue;
        if (auto* listener = ComponentCast<IEnvironmentRemoveListener>(*component))
            listener->OnEnvironmentWillRemove(*this);
    }
    // Links are held by the other entities, so each of them has to drop its own.
    for (const LevelEntity* other : _entities) {
        if (other->linkableComponent)
            other->linkableComponent->UnlinkEntity(entity);
    }
    attackSystem->RemoveTarget(entity);
    if (entity.groundedComponent)
        entity.groundedComponent->UngroundFrom(entity.groundedComponent->groundEntityToCenterTo);
    Unregister(entity);
}

void LevelEnvironment::RemoveEntitiesAfterTick() {
    // Empties the queue first, so that removals requested by these removals wait for the next
    // call.
    for (const LivingEntity& entity : std::exchange(_removedAfterTick, {})) {
        if (LevelEntity* living = entity.Get())
            RemoveEntity(*living);
    }
}

// Ground that stands still and can't be destroyed never changes.
bool LevelEnvironment::IsIgnoredByStateHash(const LevelEntity& entity) const {
    // All three conditions must hold. Ground that moves or can be destroyed still counts towards
    // the hash.
    return GroundComponentExtensions::IsGroundObject(&entity) &&
           !DestroyComponentExtensions::IsDestroyComponentEnabled(&entity) &&
           !PositionalMovementComponentExtensions::HasPositionalMovement(&entity);
}

// Of several the one with the lowest id, as in a list of all of them.
template<class Test> LevelEntity* LevelEnvironment::FirstEntityAtPosition(Vector2 position, const Test& test) const {
    // Fills a buffer that is shared by searches, so `test` must not start a search that uses it
    // too.
    overlapWorld.FindAt(position, _foundColliders, ColliderLayer::BodyMask);
    LevelEntity* first = nullptr;
    for (const ColliderId collider : _foundColliders) {
        LevelEntity* entity = EntityOf(collider);
        // Ids are compared because the search order needn't be stable. Of "b", "a" and "c", "a"
        // wins. An entity found twice through two bodies changes nothing.
        if (test(*entity) && (!first || entity->Id() < first->Id()))
            first = entity;
    }
    return first;
}

LevelEntity* LevelEnvironment::GroundEntityAtPosition(Vector2 position) const {
    return FirstEntityAtPosition(
        position, [](const LevelEntity& entity) { return GroundComponentExtensions::IsGround(&entity); });
}

LevelEntity* LevelEnvironment::GroundedStaticEntityAtCoordinate(Coordinate coordinate) const {
    // Searches at the centre of the cell: (3.5, 2.5) for cell (3, 2).
    return FirstEntityAtPosition(CenterForCoordinate(coordinate), [](const LevelEntity& entity) {
        return !entity.movementComponent && GroundedComponentExtensions::IsGrounded(&entity);
    });
}

LevelEntity* LevelEnvironment::SolidEntityWithStartCoordinate(Coordinate coordinate, TileLayer layer) const {
    const Entities entities = EntitiesWithStartCoordinate(coordinate, layer);
    // The first solid entity in the order of the list wins. If there is none, the result is null.
    const auto solid = std::ranges::find_if(entities, CollisionComponentExtensions::IsSolid);
    return solid == entities.end() ? nullptr : *solid;
}

} // namespace warren
