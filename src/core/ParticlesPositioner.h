#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector.h"

#include <vector>

namespace warren {

class ParticleSystem;

// Lets the particles of its object's effect fly to one position at the end of their lives, for example from a reward to
// its counter. Works for a single burst only.
class ParticlesPositioner : public Component {
public:
    float waitForRemainingLifetime = 0.2f; // a particle starts to fly this many seconds before the end of its life
    Vector2 endPosition;                   // in the same coordinates as the particles

    Event<> onParticleReachedEndPosition;
    Event<> onComplete; // raised in every frame without particles, even before the first ones appear

    void OnStart() override;
    void LateUpdate() override;

private:
    Ref<ParticleSystem> _particleSystem;
    std::vector<Vector2> _startPositions; // indexed by Particle::number
};

} // namespace warren
