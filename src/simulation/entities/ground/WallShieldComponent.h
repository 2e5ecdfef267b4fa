#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A shield over a tile. While it is on, projectiles, pistons and attacks can't reach the entities under it.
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

// Both functions accept null.
namespace ShieldComponentExtensions {

// The wall shield that protects the entity, or null.
LevelEntity* GetCurrentShield(const LevelEntity* entity);
bool IsShielded(const LevelEntity* entity);

} // namespace ShieldComponentExtensions

} // namespace warren
