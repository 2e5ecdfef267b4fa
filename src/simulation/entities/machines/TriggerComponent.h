#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// A one-shot fuse: something sets it off, it counts from then on, and after a while it does its work. It stands still
// while its entity is frozen.
//
// Whoever wants to set it off asks ShouldTriggerByEntity first.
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
    // Each time it has counted.
    virtual void TriggerDidUpdate() {}
};

} // namespace warren
