#pragma once

#include "simulation/entities/enemies/AttackComponent.h"

namespace warren {

// The attack of a turret: it stops turning, shoots one projectile, and then continues to turn.
class TurretAttackComponent final : public AttackComponent {
public:
    std::string shootSound;

    // Whether the turret may start to rotate again. True only while EndAttack() runs.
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
