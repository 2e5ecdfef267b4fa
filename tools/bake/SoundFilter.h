#pragma once

#include "Synthesizer.h"

namespace warren {

// Lets a part of all tones through. It stays calm when the cutoff moves.
class SoundFilter {
public:
    enum class Kind { Low, Band, High };

    SoundFilter(Kind kind, SoundLayer::Range range, double resonance);

    bool IsOn() const { return _range.from > 0; }

    // From one end of its range to the other: 0 to 1.
    void MoveTo(double progress);

    double Apply(double input);

private:
    Kind _kind;
    SoundLayer::Range _range;
    double _damping;
    double _octaves = 0;
    double _g = 0;
    double _scale = 1;
    double _first = 0;
    double _second = 0;
};

} // namespace warren
