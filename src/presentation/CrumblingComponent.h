#pragma once

#include "presentation/StateParticlesComponent.h"

namespace warren {

// Lets crumbs fall off breakable ground while the rabbit stands on it or next to it.
class CrumblingComponent final : public StateParticlesComponent {
protected:
    std::string_view EffectName() const override;
    bool ShouldEmit() const override;
};

} // namespace warren
