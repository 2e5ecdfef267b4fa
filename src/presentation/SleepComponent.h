#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

namespace warren {

// Shows from afar that a rabbit sleeps.
class SleepComponent final : public ViewComponent {
public:
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    ParticleSystem _particles;
    bool _isAsleep = false;
};

} // namespace warren
