#pragma once

#include "simulation/entities/machines/TriggerComponent.h"

namespace warren {

// Removes a lock that the local player has opened, after the time that the key takes to turn.
class LockTriggerComponent : public TriggerComponent {
public:
    int unlockDurationInTicks = 16;

    static const Record<LockTriggerComponent>& Settings();

    bool ShouldTriggerByEntity(const LevelEntity& other) const override;

protected:
    void TriggerDidUpdate() override;
};

} // namespace warren
