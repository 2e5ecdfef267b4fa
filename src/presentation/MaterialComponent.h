#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

#include <string>

namespace warren {

// What always glitters around an entity: gold, and items that wait to be picked up.
class MaterialComponent final : public ViewComponent {
public:
    // Instead of those that its material or kind has.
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
