#pragma once

#include "engine/RecordFwd.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/SortingLayer.h"
#include "presentation/ViewComponent.h"

#include <array>
#include <optional>
#include <string>

namespace warren {

// The particles that an entity shows under one effect.
struct EffectParticles {
    std::string particlesTemplate;
    std::string immuneParticlesTemplate = {}; // replaces particlesTemplate while the effect does no harm
    bool displaysParticles = true;
    Vector2 particlesPosition = {};                 // from the centre of the entity
    std::optional<SortingLayer> particleLayer = {}; // the entity's own layer if empty
};

template<> Record<EffectParticles> Describe();

// Shows particles around an entity while it burns, is frozen, poisoned or charmed, or wears the
// crown of such an element.
class EffectParticlesComponent final : public ViewComponent {
public:
    EffectParticles burn{"BurningParticles"};
    EffectParticles freeze{"FrozenParticles"};
    EffectParticles charm{"CharmedParticles"};
    EffectParticles poison{"PoisonedParticles"};

    static const Record<EffectParticlesComponent>& Settings();

    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    struct Shown {
        ParticleSystem particles;
        bool isEmitting = false;
        bool isBehind = false; // draws the particles behind the entity, for effects that do no harm
    };

    // In the order of EffectComponentExtensions::EffectComponents().
    std::array<const EffectParticles*, 4> ParticlesByEffect() const { return {&burn, &freeze, &charm, &poison}; }

    std::array<Shown, 4> _effects; // in the same order as ParticlesByEffect()
};

} // namespace warren
