#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

class RotatingSawComponent;

// A saw blade, either loose or at the tip of a rod. AttackComponent does the cutting. This component spares entities
// that are protected by a shield.
class SawComponent final : public EntityComponent, public ISyncedUpdatable, public IEnvironmentRemoveListener {
public:
    std::string idleSound;

    // The rod that holds the saw; null for a loose saw.
    RotatingSawComponent* rotatingSaw = nullptr;

    static const Record<SawComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.sawComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !rotatingSaw; }

    // The direction in which the blade moves. On a rod, it is the tangent of the circle. Zero
    // while the saw stands still.
    Vector2 DirectionVector() const;

    bool ShouldIgnoreAttack(const LevelEntity& other) const;

private:
    void OnReversedByEntity();
    bool IsLeavingShieldForSaw(const LevelEntity& other, const LevelEntity& shield) const;
};

} // namespace warren
