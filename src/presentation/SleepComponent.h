#pragma once

#include "presentation/StateParticlesComponent.h"

namespace warren {

// Shows particles above a sleeping rabbit.
class SleepComponent final : public StateParticlesComponent {
protected:
    std::string_view EffectName() const override { return "SleepingParticles"; }
    bool ShouldEmit() const override;
};

} // namespace warren
