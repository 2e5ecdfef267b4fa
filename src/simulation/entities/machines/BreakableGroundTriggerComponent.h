#pragma once

#include "simulation/entities/machines/TriggerComponent.h"

#include <string>

namespace warren {

// Ground that starts to crack when an entity stands on it. It breaks in the middle of its animation, and is removed
// from the level at the end.
class BreakableGroundTriggerComponent : public TriggerComponent {
public:
    int breakEventTick = 31;
    int breakAnimationDurationInTicks = 43;
    std::string breakSound;

    static const Record<BreakableGroundTriggerComponent>& Settings();

    void OnPool() override;
    void OnUnpooled() override;

    bool ShouldTriggerByEntity(const LevelEntity& other) const override;
    void TriggerByEntity(LevelEntity& other) override;

protected:
    void TriggerDidUpdate() override;

private:
    void Break();
    void CompleteBreak();

    bool _isBroken = false;
    bool _isGone = false;
};

} // namespace warren
