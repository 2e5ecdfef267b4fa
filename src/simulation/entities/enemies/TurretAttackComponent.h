#pragma once

#include "simulation/entities/enemies/AttackComponent.h"

namespace warren {

// Stops turning, shoots one projectile and turns on.
class TurretAttackComponent final : public AttackComponent {
public:
    std::string shootSound;

    // Only while the attack ends: then the rotation may start again.
    bool isReadyForRotation = false;

    static const Record<TurretAttackComponent>& Settings();

    void OnPool() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isAttacking; }

    void AttackInDirection(Direction direction, LevelEntity* triggerer = nullptr) override;
    void EndAttack() override;

private:
    void ShootProjectile();

    bool _hasShot = false;
};

} // namespace warren
