#pragma once

#include "engine/Vector.h"

namespace warren {

// Offsets that jump about within the amplitude, `shakeCount` times evenly over the duration, and hold in between.
class CameraShake {
public:
    // With `dampen` each jump is weaker than the one before.
    CameraShake(float duration, float amplitude, bool dampen, int shakeCount)
        : _duration(duration), _startAmplitude(amplitude), _amplitude(amplitude), _dampen(dampen),
          _shakeInterval(1 / static_cast<float>(shakeCount)) {}

    // The offset of this frame.
    Vector2 Update(float seconds);

    float Amplitude() const { return _amplitude; }
    bool IsComplete() const { return _elapsed >= _duration; }

private:
    float _duration;
    float _startAmplitude;
    float _amplitude;
    bool _dampen;
    float _shakeInterval; // this and the next are shares of the duration
    float _nextShake = 0;
    float _elapsed = 0;
    Vector2 _current;
};

} // namespace warren
