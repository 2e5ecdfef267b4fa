#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

#include <array>

namespace warren {

// What rises from an entity for as long as it burns, is frozen, poisoned or charmed, or carries that element.
class EffectParticlesComponent final : public ViewComponent {
public:
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    struct Shown {
        ParticleSystem particles;
        bool isEmitting = false;
        bool isBehind = false; // who only carries the element stays visible
    };

    std::array<Shown, 4> _effects; // in the order of their table
};

} // namespace warren
