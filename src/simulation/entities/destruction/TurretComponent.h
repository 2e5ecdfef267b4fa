#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

namespace warren {

// Shoots four times per revolution. A turret that is switched off stands still but continues to
// shoot, which is intended.
class TurretComponent final : public EntityComponent, public ISyncedUpdatable, public IEnvironmentSpawnListener {
public:
    // Replaces `projectileDisplayOffset` of the shooter once the turret floats.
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
