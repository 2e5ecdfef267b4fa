#pragma once

#include "engine/sound/AudioWriter.h"

#include <cstddef>

// Functions that replace those of the C library, whose results differ between machines.
namespace warren {

inline constexpr double SampleRate = AudioWriter::OutputRate;

size_t SampleAt(double seconds);

double Exp2(double power);
double Log2(double value);

// `phase` is the position in the period, from 0 to 1. Uses a table.
double Sine(double phase);

} // namespace warren
