#pragma once

#include "simulation/entities/LivingEntity.h"
#include "simulation/entities/enemies/AttackComponent.h"

namespace warren {

class SnowmanFollowComponent;

// Winds up, then charges over several tiles in one direction, and crushes what it pins against something.
class SnowmanAttackComponent final : public AttackComponent, public IRoundStartListener {
public:
    int chargeTileDistance = 3;

    static const Record<SnowmanAttackComponent>& Settings();

    bool IsCharging() const;
    int ChargeCount() const { return _chargeCount; }
    void DisableCrushNextFrame();

    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;
    void OnRoundStart() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isAttacking && !_disablesCrushNextFrame; }

    Direction DirectionForAttack(const LevelEntity& other) const override;
    bool CanAttack() const override;
    void AttackInDirection(Direction direction, LevelEntity* triggerer = nullptr) override;

protected:
    bool ShouldAttackEntityDefault(const LevelEntity& other) const override;

private:
    bool IsBlockingPath(const LevelEntity& other) const;
    bool HasClearLineTo(const LevelEntity& target) const;
    void Charge(Direction direction);
    void DidChargeTile(Direction direction);

    SnowmanFollowComponent* _follow = nullptr;

    int _preAttackDurationInTimeScaledTicks = 0;
    int _chargeDurationInTimeScaledTicks = 0; // duration of the charge over one tile

    int _chargeCount = 0; // number of tiles in this charge so far
    LivingEntity _triggerer;
    bool _disablesCrushNextFrame = false;
};

namespace SnowmanAttackComponentExtensions {

bool IsCharging(const LevelEntity* entity);

} // namespace SnowmanAttackComponentExtensions

} // namespace warren
