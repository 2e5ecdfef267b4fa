/*
 * Supplies the sounds and traits of the poison effect to the shared logic in EffectComponent, and
 * refuses the effect while the entity is frozen.
 */
#include "simulation/entities/destruction/PoisonableComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

PoisonableComponent::PoisonableComponent() {
    affectSound = "poison_start";
    effectLoopSound = "poison_loop";
    destroySound = "poison_destroy";
}

const EffectComponent::Traits& PoisonableComponent::GetTraits() const {
    static constexpr Traits Poison = {.elementalType = ElementalType::Poison,
                                      .messageTerm = "Effects/POISONED",
                                      .killerName = "poison",
                                      .soundsHarmful = true};
    // The traits are static, so the returned reference stays valid after the call.
    return Poison;
}

// A frozen entity can't be poisoned.
bool PoisonableComponent::ShouldAffectByEntity(const LevelEntity& other) const {
    // The frozen test comes first, so the base class is asked only about entities that aren't
    // frozen.
    return !FreezableComponentExtensions::IsAnimationFrozen(entity) && EffectComponent::ShouldAffectByEntity(other);
}

} // namespace warren
