#pragma once

#include "simulation/entities/destruction/EffectComponent.h"

namespace warren {

// The fire effect. Fire doesn't burn a frozen entity, but thaws it.
class BurnableComponent : public EffectComponent {
public:
    bool displayFireFlashOnDestroy = true;

    BurnableComponent();

    static const Record<BurnableComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.burnableComponent, this); }
    const Traits& GetTraits() const override;
    void AffectByEntity(LevelEntity& other) override;

protected:
    void WillDestroyByKiller(LevelEntity& fire) const override;
};

// Ground that can burn, but isn't set on fire by projectiles.
class GroundBurnableComponent final : public BurnableComponent {
public:
    bool ShouldAffectByEntity(const LevelEntity& other) const override;
};

namespace BurnableComponentExtensions {

bool IsBurning(const LevelEntity* entity);

} // namespace BurnableComponentExtensions

} // namespace warren
