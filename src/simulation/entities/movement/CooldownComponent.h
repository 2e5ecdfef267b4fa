#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// The rest of an enemy after a move or an attack. Whatever it begins meanwhile ends the rest.
class CooldownComponent final : public EntityComponent, public ISyncedUpdatable {
public:
    Event<> onCooldownComplete;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.cooldownComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !_isCoolingDown; }

    void Cooldown();
    void ResetCooldown();
    bool IsCoolingDown() const { return _isCoolingDown; }

    // By the speed of the tile object.
    int GetCooldownDurationInTicks() const;

private:
    bool _isCoolingDown = false;
    int _timeScaledTicksSinceStart = 0;
};

namespace CooldownComponentExtensions {

bool IsCoolingDown(const LevelEntity* entity);

} // namespace CooldownComponentExtensions

} // namespace warren
