#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "ui/Graphic.h"

#include <string>
#include <string_view>

namespace warren {

// Plays a particle effect around the middle of its element, in real time. It ignores touches, and particles may leave
// the element.
//
//     "ParticlePicture": {"effect": "VictoryParticles", "unitsPerTile": 64, "isPlaying": true}
class ParticlePicture final : public Graphic {
public:
    static const Record<ParticlePicture>& Settings();

    // Starts the effect from the beginning. Does nothing if there is no such effect.
    void Play();
    void Play(std::string_view effect);
    // Emits no more particles; existing ones stay until they expire.
    void Stop() { _particles.Stop(); }
    bool IsAlive() const { return _particles.IsAlive(); }

    void OnCreate() override;
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    std::string _effect;
    float _unitsPerTile = 64;
    bool _isPlaying = false; // whether the effect starts by itself

    ParticleSystem _particles;
};

} // namespace warren
