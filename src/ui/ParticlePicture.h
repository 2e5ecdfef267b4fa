#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "ui/Graphic.h"

#include <string>
#include <string_view>

namespace warren {

// An effect of particles around the middle of its element, in real time. It takes no touches and may fly far beyond.
//
//     "ParticlePicture": {"effect": "VictoryParticles", "unitsPerTile": 64, "isPlaying": true}
class ParticlePicture final : public Graphic {
public:
    static const Record<ParticlePicture>& Settings();

    // From the beginning. Nothing happens without such an effect.
    void Play();
    void Play(std::string_view effect);
    // What flies lives on.
    void Stop() { _particles.Stop(); }
    bool IsAlive() const { return _particles.IsAlive(); }

    void OnCreate() override;
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    std::string _effect;
    float _unitsPerTile = 64;
    bool _isPlaying = false; // from the start

    ParticleSystem _particles;
};

} // namespace warren
