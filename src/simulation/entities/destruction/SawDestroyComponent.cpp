/*
 * Exempts saws from destruction by snowmen, and makes a saw that is destroyed by another take that
 * one along if it is at least as hard.
 */
#include "simulation/entities/destruction/SawDestroyComponent.h"

namespace warren {

bool SawDestroyComponent::ShouldDestroyByEntity(const LevelEntity& other) const {
    return other.GetObstacleType() != ObstacleType::Snowman && DestroyComponent::ShouldDestroyByEntity(other);
}

void SawDestroyComponent::DestroyByEntity(LevelEntity& other) {
    DestroyComponent::DestroyByEntity(other);
    // The other saw runs this same method in return. The check of isDestroyed stops the two from
    // calling each other without end.
    if (other.GetObstacleType() == ObstacleType::Saw && other.destroyComponent &&
        !other.destroyComponent->isDestroyed &&
        MaterialTypeExtensions::IsHarderOrEqualTo(entity->tileObject.get(), other.tileObject.get()))
        other.destroyComponent->DestroyByEntity(*entity);
}

} // namespace warren
