#pragma once

#include "engine/Vector.h"

namespace warren {

// A random camera offset. It changes `shakeCount` times during the duration (in seconds), at regular intervals.
class CameraShake {
public:
    // `dampen` makes each offset smaller than the previous one.
    CameraShake(float duration, float amplitude, bool dampen, int shakeCount)
        : _duration(duration), _startAmplitude(amplitude), _amplitude(amplitude), _dampen(dampen),
          _shakeInterval(1 / static_cast<float>(shakeCount)) {}

    // Returns the offset for this frame.
    Vector2 Update(float seconds);

    float Amplitude() const { return _amplitude; }
    bool IsComplete() const { return _elapsed >= _duration; }

private:
    float _duration;
    float _startAmplitude;
    float _amplitude;
    bool _dampen;
    float _shakeInterval; // this and _nextShake are shares of the duration, from 0 to 1
    float _nextShake = 0;
    float _elapsed = 0;
    Vector2 _current;
};

} // namespace warren
