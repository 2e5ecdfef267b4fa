#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A delayed action: when an entity triggers it, it starts to count ticks, and acts after some time. It can be triggered
// only once, and pauses while its entity is frozen.
//
// Call ShouldTriggerByEntity() before TriggerByEntity().
class TriggerComponent : public EntityComponent, public ISyncedUpdatable {
public:
    bool isTriggered = false;
    LevelEntity* triggerer = nullptr;
    int timeScaledTicksSinceTrigger = 0;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.triggerComponent, this); }
    void OnPool() override;

    virtual bool ShouldTriggerByEntity(const LevelEntity& other) const;
    virtual void TriggerByEntity(LevelEntity& other);

    void SyncedUpdate(int gameplayTick, int timeScaledTicks) override;
    bool IsIdle() const override { return !isTriggered; }

protected:
    // Called once per tick while the trigger counts ticks, just after it has counted the current tick.
    virtual void TriggerDidUpdate() {}
};

} // namespace warren
