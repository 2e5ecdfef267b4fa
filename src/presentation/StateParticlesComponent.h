#pragma once

#include "engine/Vector.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"

#include <string_view>

namespace warren {

// Shows a particle effect on an entity as long as ShouldEmit() returns true.
class StateParticlesComponent : public ViewComponent {
public:
    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

protected:
    virtual std::string_view EffectName() const = 0;
    virtual bool ShouldEmit() const = 0;
    // The position of the effect in the world. By default, the centre of the entity.
    virtual Vector2 Place() const;

private:
    ParticleSystem _particles;
    bool _isEmitting = false;
};

} // namespace warren
