#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// While it is on, no projectile, piston or attack reaches what stands under it.
class WallShieldComponent : public EntityComponent {
public:
    std::string hitSound;
    std::string throughSound;

    static const Record<WallShieldComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.wallShieldComponent, this); }
    void OnCreate() override;
    void OnUnpooled() override;
    void OnPool() override;

    bool IsOn() const;
    void AnimateHit() const;

private:
    void ShowOnOff(bool isOn);

    Subscription _destructions;
};

// Both bear null.
namespace ShieldComponentExtensions {

// The wall shield that protects the entity; null when none does.
LevelEntity* GetCurrentShield(const LevelEntity* entity);
bool IsShielded(const LevelEntity* entity);

} // namespace ShieldComponentExtensions

} // namespace warren
