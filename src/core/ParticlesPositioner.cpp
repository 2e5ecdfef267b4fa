/*
 * Takes over the positions of particles near the end of their lives. Until then it records where
 * each one is, and this becomes the start of its flight to the end position.
 */
#include "core/ParticlesPositioner.h"

#include "engine/Scene.h"
#include "engine/graphics/ParticleSystem.h"

namespace warren {

void ParticlesPositioner::OnStart() {
    _particleSystem = GetComponent<ParticleSystem>();
}

void ParticlesPositioner::LateUpdate() {
    if (!_particleSystem)
        return;
    std::vector<Particle>& particles = _particleSystem->Particles();
    if (particles.empty()) {
        onComplete.Raise();
        return;
    }
    const float delta = GetScene().clock.delta;
    int reachedCount = 0;
    for (Particle& particle : particles) {
        if (_startPositions.size() <= particle.number)
            _startPositions.resize(particle.number + 1, particle.position);
        Vector2& start = _startPositions[particle.number];
        const float remaining = particle.remainingLifetime;
        if (remaining >= waitForRemainingLifetime) {
            start = particle.position;
            continue;
        }
        // Stops the particle's own movement, which would otherwise compete with the positions set
        // here.
        particle.velocity = {};
        const float share = 1 - remaining / waitForRemainingLifetime;
        // Eases the flight at both ends: with 0.05 of 0.2 seconds left, share is 0.75 and smooth
        // about 0.84.
        const float smooth = share * share * (3 - 2 * share);
        particle.position = start + (endPosition - start) * smooth;
        // Less than a frame is left, so this counts as the arrival.
        if (remaining < delta)
            ++reachedCount;
    }
    // Raises the events after the loop, because listeners may end the effect.
    for (int i = 0; i < reachedCount; ++i)
        onParticleReachedEndPosition.Raise();
}

} // namespace warren
