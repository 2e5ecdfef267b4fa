/*
 * Declares the poison variant of EffectComponent, which adds its own data and one condition and
 * inherits the rest.
 */
#pragma once

#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

class PoisonableComponent final : public EffectComponent {
public:
    PoisonableComponent();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.poisonableComponent, this); }
    const Traits& GetTraits() const override;
    bool ShouldAffectByEntity(const LevelEntity& other) const override;
};

} // namespace warren
