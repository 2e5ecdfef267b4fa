#pragma once

#include "engine/Vector.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

#include <string_view>

namespace warren {

// An effect that rises from an entity for as long as something is true of it.
class StateParticlesComponent : public ViewComponent {
public:
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

protected:
    virtual std::string_view EffectName() const = 0;
    virtual bool IsTrue() const = 0;
    // In the world; the centre of the entity unless it says another.
    virtual Vector2 Place() const;

private:
    ParticleSystem _particles;
    bool _isEmitting = false;
};

} // namespace warren
