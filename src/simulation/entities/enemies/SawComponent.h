#pragma once

#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

class RotatingSawComponent;

// A blade, loose or at the tip of a rod. Its attack component does the cutting; this one spares what stands behind a
// shield.
class SawComponent final : public EntityComponent, public ISyncedUpdatable, public IEnvironmentRemoveListener {
public:
    std::string idleSound;

    // Null for a loose saw.
    RotatingSawComponent* rotatingSaw = nullptr;

    static const Record<SawComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.sawComponent, this); }
    void OnCreate() override;
    void OnPool() override;
    void OnUnpooled() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;
    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !rotatingSaw; }

    // Where it is heading, for a saw on a rod the tangent of its circle. Zero while it stands still.
    Vector2 DirectionVector() const;

    bool ShouldIgnoreAttack(const LevelEntity& other) const;

private:
    void OnReversedByEntity();
    bool IsLeavingShieldForSaw(const LevelEntity& other, const LevelEntity& shield) const;
};

} // namespace warren
