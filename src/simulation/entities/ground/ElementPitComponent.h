#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

class EffectComponent;

// A pit of fire, ice, poison or charm, which a toggle switches on and off. Projectiles that fly
// over it take its element.
class ElementPitComponent : public EntityComponent {
public:
    void TakeSlots(ComponentSlots& slots) override { Take(slots.elementPitComponent, this); }
    int PoolPriority() const override { return PoolPriority::ElementPit; }
    void OnCreate() override;
    void OnUnpooled() override;

private:
    void OnToggleChanged(bool isOn);
    void ChangeFollowCost() const;
    void ConvertProjectilesInContact();
    void ConvertProjectile(LevelEntity& other);

    EffectComponent* _effect = nullptr; // the effect of the pit's element; null if the pit has no element
};

} // namespace warren
