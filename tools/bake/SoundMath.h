#pragma once

#include "engine/sound/AudioWriter.h"

#include <cstddef>

// What the C library computes in another way on another machine.
namespace warren {

inline constexpr double SampleRate = AudioWriter::OutputRate;

size_t SampleAt(double seconds);

double Exp2(double power);
double Log2(double value);

// From 0 to 1 through a whole swing, by a table.
double Sine(double phase);

} // namespace warren
