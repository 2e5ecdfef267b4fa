/*
 * Exempts softish materials from the rules of the base class, so that an arrow survives hitting
 * them; bombs and frozen bodies are still judged by those rules.
 */
#include "simulation/entities/destruction/ArrowDestroyComponent.h"

#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

bool ArrowDestroyComponent::ShouldDestroyByEntity(const LevelEntity& other) const {
    const MaterialType material = other.kind.materialType;
    const bool isFlownThrough = MaterialTypeExtensions::IsSoftish(material) && material != MaterialType::Bomb &&
                                !FreezableComponentExtensions::IsAnimationFrozen(&other);
    return !isFlownThrough && ProjectileDestroyComponent::ShouldDestroyByEntity(other);
}

} // namespace warren
