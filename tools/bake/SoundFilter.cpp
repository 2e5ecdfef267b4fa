/*
 * Filters a sound sample by sample, with two stored values as its memory. `MoveTo` computes the
 * coefficients and leaves that memory alone, so it can be called between samples. It must be
 * called before the first `Apply`: until then, `_g` is 0, and the low and band outputs stay
 * silent.
 */
#include "SoundFilter.h"

#include "SoundMath.h"

#include "engine/StableMath.h"

#include <algorithm>
#include <numbers>

namespace warren {

SoundFilter::SoundFilter(Kind kind, SoundLayer::Range range, double resonance)
    : _kind(kind), _range(range), _damping(1 / resonance) {
    if (IsOn())
        _octaves = Log2(range.to / range.from);
}

void SoundFilter::MoveTo(double progress) {
    // Moves evenly in octaves: from 200 to 800, the middle is 400. The limit keeps the tangent
    // below from growing without bounds near half the sample rate.
    const double cutoff = std::min(_range.from * Exp2(_octaves * progress), 0.45 * SampleRate);
    const double angle = std::numbers::pi * cutoff / SampleRate;
    _g = StableMath::Sin(angle) / StableMath::Cos(angle);
    _scale = 1 / (1 + _g * (_g + _damping));
}

// A state-variable filter.
double SoundFilter::Apply(double input) {
    const double high = (input - (_g + _damping) * _first - _second) * _scale;
    const double band = _g * high + _first;
    const double low = _g * band + _second;
    _first = _g * high + band;
    _second = _g * band + low;
    return _kind == Kind::Low ? low : _kind == Kind::High ? high : band * _damping;
}

} // namespace warren
