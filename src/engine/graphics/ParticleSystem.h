#pragma once

#include "engine/Component.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/ParticleTemplates.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace warren {

class Random;

struct Particle {
    Vector2 position; // from the effect's own place when it moves along with that
    Vector2 velocity;
    float remainingLifetime = 0;
    float lifetime = 1;
    float size = 1;
    float rotation = 0;
    float spin = 0;
    float floor = 0;
    Color color;
    const Sprite* sprite = nullptr;
    uint32_t number = 0; // in the order of their birth, from 0 with each start of the effect
    uint16_t emitter = 0;
};

// One effect that plays. On a scene object it moves and advances by itself; without one its owner does both. Playing
// again, another effect even, reuses what it holds, so it may live in a pool. Once it has played it allocates no more.
class ParticleSystem : public Component {
public:
    Vector2 position;
    bool isPaused = false;

    // From the beginning; earlier particles are gone. `random` must outlive the effect.
    void Play(const ParticleTemplate& effect, Random& random);

    // No new particles; those that fly live on.
    void Stop() { _isStopped = true; }

    // Nothing is left of it, at once.
    void Clear() {
        Stop();
        _particles.clear();
    }

    // False when no particles are left and none will come.
    bool IsAlive() const;

    void Update() override;
    void Advance(float seconds);
    // `place` leads from where the particles fly to where they are seen.
    void Draw(DrawList& list, DrawOrder order, const Transform2D& place = {}) const;

    std::vector<Particle>& Particles() { return _particles; }
    const std::vector<Particle>& Particles() const { return _particles; }

    // These hold until it plays again. Those that set what the particles begin with count for the ones to come.
    void SetSimulationSpeed(float timeScale) { _simulationSpeed = timeScale; }
    void SetColor(Color tint) { _color = tint; } // of the whole effect
    void SetStartColor(Color color);
    void SetStartLifetime(float min, float max);
    void SetStartSpeed(float speed);
    void Turn(float degrees); // counter-clockwise, where they fly; forces stay as they are
    void SetForceOverLifetime(float x, float y);
    void SetEmissionRateOverTime(int rate);
    void SetShapeSize(Vector2 size); // width and height of where particles begin

private:
    struct Progress {
        float elapsed = 0;
        float owed = 0; // the part of a particle that the rate has not yet filled
        bool hasBurst = false;
    };

    bool IsEmitting(size_t emitter) const;
    void Emit(size_t emitter, float seconds, float way);
    void AddParticles(size_t emitter, int count);
    // `turn` is its share of the circle, or of the directions that the emitter allows.
    Particle MakeParticle(const ParticleEmitter& source, float turn);
    // In shares of the emitter's extent.
    Vector2 StartIn(ParticleEmitter::Shape shape, float turn);
    void Move(Particle& particle, float seconds) const;
    float Chance();
    float Pick(ParticleRange range);

    std::vector<ParticleEmitter> _emitters;
    std::vector<Progress> _progress;
    std::vector<Particle> _particles;
    size_t _maximum = 0;
    std::optional<Vector2> _lastPosition;
    Random* _random = nullptr;
    uint32_t _nextNumber = 0;
    float _simulationSpeed = 1;
    Color _color = White;
    bool _isStopped = true;
};

} // namespace warren
