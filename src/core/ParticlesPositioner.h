#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector.h"

#include <vector>

namespace warren {

class ParticleSystem;

// Gathers the particles of its object's effect in one place at the end of their lives: what was won flies to where it
// is counted. For one burst.
class ParticlesPositioner : public Component {
public:
    float waitForRemainingLifetime = 0.2f; // the flight begins when this many seconds are left
    Vector2 endPosition;                   // where the particles' positions are counted from, as they are

    Event<> onParticleReachedEndPosition;
    Event<> onComplete; // each frame without a particle, the first ones too

    void OnStart() override;
    void LateUpdate() override;

private:
    Ref<ParticleSystem> _particleSystem;
    std::vector<Vector2> _startPositions; // by the number of the particle
};

} // namespace warren
