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
    Vector2 position; // relative to the effect if the emitter is local, otherwise in world coordinates
    Vector2 velocity;
    float remainingLifetime = 0;
    float lifetime = 1;
    float size = 1;
    float rotation = 0;
    float spin = 0;
    float floor = 0;
    Color color;
    const Sprite* sprite = nullptr;
    uint32_t number = 0; // the effect's particles are numbered from 0 after each Play()
    uint16_t emitter = 0;
};

// Plays one particle effect. As a component of a scene object it follows the object and advances automatically;
// otherwise its owner must set `position` and call Advance. Play() may be called again with any effect and reuses the
// memory, so instances can be pooled. No memory is allocated while an effect plays.
class ParticleSystem : public Component {
public:
    Vector2 position;
    bool isPaused = false;

    // Starts the effect, and removes earlier particles. `random` must outlive the effect.
    void Play(const ParticleTemplate& effect, Random& random);

    // Stops emitting particles. Existing ones continue.
    void Stop() { _isStopped = true; }

    // Stops the effect and immediately removes all particles.
    void Clear() {
        Stop();
        _particles.clear();
    }

    // False if there are no particles left and no more will be emitted.
    bool IsAlive() const;

    void Update() override;
    void Advance(float seconds);
    // `place` transforms the particles' coordinates to those of the list.
    void Draw(DrawList& list, DrawOrder order, const Transform2D& place = {}) const;

    std::vector<Particle>& Particles() { return _particles; }
    const std::vector<Particle>& Particles() const { return _particles; }

    // The settings of the following functions last until the next Play(). The `SetStart` functions only affect
    // particles that are emitted later.
    void SetSimulationSpeed(float timeScale) { _simulationSpeed = timeScale; }
    void SetColor(Color tint) { _color = tint; } // tints the whole effect
    void SetStartColor(Color color);
    void SetStartLifetime(float min, float max);
    void SetStartSpeed(float speed);
    void Turn(float degrees); // rotates the direction of new particles counter-clockwise, but not that of forces
    void SetForceOverLifetime(float x, float y);
    void SetEmissionRateOverTime(int rate);
    void SetShapeSize(Vector2 size); // width and height of the area in which particles start

private:
    struct Progress {
        float elapsed = 0;
        float remainder = 0; // fraction of a particle left over from the last frame
        bool hasBurst = false;
    };

    bool IsEmitting(size_t emitter) const;
    void Emit(size_t emitter, float seconds, float way);
    void AddParticles(size_t emitter, int count);
    // `turn`, from 0 to 1, selects where on the emitter's ellipse the particle starts, and in which direction it flies.
    Particle MakeParticle(const ParticleEmitter& source, float turn);
    // The start position relative to the emitter, from -1 to 1 on each axis.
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
