#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Each time the switch is used, it toggles every entity that is linked to it.
class SwitchComponent : public EntityComponent, public ISyncedUpdatable, public IStateHashable {
public:
    int onAnimationDurationInTicks = 8;
    int offAnimationDurationInTicks = 8;
    std::string switchOnSound;
    std::string switchOffSound;

    // Whether the switch turns off when it is destroyed.
    bool turnOffOnDestroy = false;

    bool isOn = false;
    LevelEntity* switcher = nullptr; // the entity that used the switch last; may be null

    // May become negative.
    int timeScaledTicksUntilAnimationComplete = 0;

    static const Record<SwitchComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.switchComponent, this); }
    void OnPool() override;

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return timeScaledTicksUntilAnimationComplete <= 0; }

    virtual bool ShouldSwitchByEntity(const LevelEntity&) const { return true; }
    void SwitchByEntity(LevelEntity* other);

    // Whether everything that the switch controlled is gone or broken.
    bool IsSpent() const;

    int32_t StateHash() const override { return int32_t(isOn) ^ timeScaledTicksUntilAnimationComplete; }
    std::string StateDescription() const override;

private:
    void ShowBrokenMachines() const;
};

} // namespace warren
