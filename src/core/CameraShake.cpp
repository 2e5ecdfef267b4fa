/*
 * Adds up time and repeats the current offset until the next change is due; once complete, it
 * returns zero.
 */
#include "core/CameraShake.h"

#include "core/VectorHelper.h"

namespace warren {
namespace {

Vector2 RandomInUnitCircle() {
    Vector2 point;
    do
        point = VectorHelper::RandomBetween({-1, -1}, {1, 1});
    while (point.x * point.x + point.y * point.y > 1);
    return point;
}

} // namespace

Vector2 CameraShake::Update(float seconds) {
    _elapsed += seconds;
    if (IsComplete())
        return {};

    const float progress = _elapsed / _duration;
    // With 4 shakes, changes are due at 0, 0.25, 0.5 and 0.75; damping scales them by what is
    // left.
    if (progress >= _nextShake) {
        _nextShake += _shakeInterval;
        if (_dampen)
            _amplitude = (1 - progress) * _startAmplitude;
        _current = RandomInUnitCircle() * _amplitude;
    }
    return _current;
}

} // namespace warren
