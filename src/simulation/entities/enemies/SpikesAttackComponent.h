#pragma once

#include "simulation/entities/enemies/AttackComponent.h"

namespace warren {

// Raises and lowers the spikes together with the toggle engine. Lowered spikes are flat and harmless. Raised spikes
// harm only entities that aren't flat.
class SpikesAttackComponent final : public AttackComponent {
public:
    // Called when the spikes become dangerous or harmless. Set once, when the entity is created.
    std::function<void(bool isActive)> onAttackActiveChanged;

    bool IsAttackActive() const;

    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return false; }

    void AttackInDirection(Direction direction, LevelEntity* triggerer = nullptr) override;
    void EndAttack() override;

protected:
    bool ShouldAttackEntityDefault(const LevelEntity&) const override { return false; }

private:
    void WarnIfAboutToRise();

    int _warningDurationInTimeScaledTicks = 0;
    bool _hasWarned = false;
};

} // namespace warren
