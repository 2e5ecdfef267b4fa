/*
 * Runs the general projectile handling for a new contact first, and then destroys the touched
 * entity if it is soft and can be harmed by the arrow.
 */
#include "simulation/entities/collision/ArrowCollisionComponent.h"

#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"

namespace warren {

void ArrowCollisionComponent::CollisionEnter(LevelEntity& other) {
    ProjectileCollisionComponent::CollisionEnter(other);
    // Frozen entities withstand the arrow, and a flat entity is only hit by a flat arrow. The
    // victim's own destroy component has the last word.
    if (other.tileObject && MaterialTypeExtensions::IsSoftish(other.tileObject->materialType) &&
        !FreezableComponentExtensions::IsAnimationFrozen(&other) &&
        FlatnessComponentExtensions::IsFlat(entity) == FlatnessComponentExtensions::IsFlat(&other) &&
        other.destroyComponent && other.destroyComponent->ShouldDestroyByEntity(*entity))
        other.destroyComponent->DestroyByEntity(*entity);
}

} // namespace warren
