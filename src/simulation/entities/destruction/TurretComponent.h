#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// Shoots four times in each full turn. Odd but meant: one that is switched off stands still and goes on shooting.
class TurretComponent final : public EntityComponent, public ISyncedUpdatable, public IEnvironmentSpawnListener {
public:
    // Of its projectiles, once the turret floats.
    Vector2 subterraneanProjectileDisplayOffset;

    static const Record<TurretComponent>& Settings();

    void OnCreate() override;
    void OnPool() override;
    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

private:
    void AttackAndQueueNextAttack();

    int _timeScaledTicksUntilAttack = 0;
};

} // namespace warren
