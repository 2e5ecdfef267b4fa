#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Toggles every entity that it is linked to, each time it is switched.
class SwitchComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    int onAnimationDurationInTicks = 8;
    int offAnimationDurationInTicks = 8;
    std::string switchOnSound;
    std::string switchOffSound;

    // Whether a switch that is destroyed while on switches itself off.
    bool turnOffOnDestroy = false;

    bool isOn = false;
    LevelEntity* switcher = nullptr; // the last one

    // May end below 0.
    int timeScaledTicksUntilAnimationComplete = 0;

    static const Record<SwitchComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.switchComponent, this); }
    void OnPool() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return timeScaledTicksUntilAnimationComplete <= 0; }

    virtual bool ShouldSwitchByEntity(const LevelEntity&) const { return true; }
    void SwitchByEntity(LevelEntity* other);

    // All that it drove has gone, or is broken.
    bool IsSpent() const;

    int32_t StateHash() const override { return int32_t(isOn) ^ timeScaledTicksUntilAnimationComplete; }
    std::string StateDescription() const override;

private:
    void TellWhatIsBroken() const;
};

} // namespace warren
