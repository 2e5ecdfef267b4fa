#pragma once

#include "simulation/entities/machines/TriggerComponent.h"

#include <string>

namespace warren {

// Ground that cracks under whoever comes to stand on it. It gives way in the middle of its animation and leaves the
// level at the end.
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
