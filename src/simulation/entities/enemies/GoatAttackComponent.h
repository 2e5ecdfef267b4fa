#pragma once

#include "simulation/entities/enemies/AttackComponent.h"

#include <vector>

namespace warren {

// Rams the tile in front of the goat. If something there can't be destroyed, the goat is stunned and hits nothing.
class GoatAttackComponent final : public AttackComponent, public IRoundStartListener {
public:
    int stunDurationInTicks = 18;

    static const Record<GoatAttackComponent>& Settings();

    bool IsStunned() const { return _isStunned; }

    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;
    void OnRoundStart() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isAttacking && !_isStunned; }

    bool CanAttack() const override;
    void AttackInDirection(Direction direction, LevelEntity* triggerer = nullptr) override;
    void EndAttack() override;

protected:
    bool ShouldAttackEntityDefault(const LevelEntity& other) const override;

private:
    void PlaceSensors(Direction direction);
    void StunIfBlocked();
    LevelEntity* EntityCausingStun();

    bool _isStunned = false;
    int _timeScaledTicksSinceStun = 0;
    int _stunCheckTimeScaledTick = 0;
    std::vector<LevelEntity*> _entitiesAhead; // buffer for EntityCausingStun(), reused to avoid allocations
};

} // namespace warren
