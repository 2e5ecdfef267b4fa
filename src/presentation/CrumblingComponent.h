#pragma once

#include "presentation/StateParticlesComponent.h"

namespace warren {

// Ground that won't hold for long: crumbs fall off as soon as somebody comes beside it.
class CrumblingComponent final : public StateParticlesComponent {
protected:
    std::string_view EffectName() const override;
    bool IsTrue() const override;
};

} // namespace warren
