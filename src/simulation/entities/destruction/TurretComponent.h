#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Shoots four times in each full turn. Odd but meant: one that is switched off stands still and goes on shooting.
class TurretComponent final : public EntityComponent, public ISyncedUpdatable, public IEnvironmentSpawnListener {
public:
    void OnPool() override;
    void OnEnvironmentSpawnComplete(LevelEnvironment& environment) override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;

private:
    void AttackAndQueueNextAttack();

    int _timeScaledTicksUntilAttack = 0;
};

} // namespace warren
