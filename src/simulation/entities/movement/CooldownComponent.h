#pragma once

#include "engine/Event.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// Makes an enemy pause after a move or an attack. Starting another move or attack ends the pause.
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

    // Depends on the speed of the tile object.
    int GetCooldownDurationInTicks() const;

private:
    bool _isCoolingDown = false;
    int _timeScaledTicksSinceStart = 0;
};

namespace CooldownComponentExtensions {

bool IsCoolingDown(const LevelEntity* entity);

} // namespace CooldownComponentExtensions

} // namespace warren
