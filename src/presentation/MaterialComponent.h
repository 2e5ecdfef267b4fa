#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

#include <string>

namespace warren {

// Particles that always glitter around gold, and around items that can be picked up.
class MaterialComponent final : public ViewComponent {
public:
    // Name of the effect. If empty, the entity's material and kind decide.
    std::string particlesTemplate;
    bool displaysParticles = true;
    Vector2 particlesPosition; // from the centre of the entity

    static const Record<MaterialComponent>& Settings();

    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    ParticleSystem _particles;
};

} // namespace warren
