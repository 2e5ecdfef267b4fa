#pragma once

#include "Synthesizer.h"

namespace warren {

// A low-pass, band-pass or high-pass filter. Its cutoff frequency can change without clicks.
class SoundFilter {
public:
    enum class Kind { Low, Band, High };

    SoundFilter(Kind kind, SoundLayer::Range range, double resonance);

    bool IsOn() const { return _range.from > 0; }

    // Moves the cutoff within its range, from 0 (the beginning) to 1 (the end).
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
