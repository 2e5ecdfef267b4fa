#pragma once

#include "engine/Reproducible.h"

// Chance that nobody replays: pictures, sounds, menus. The simulation must never draw from here.
namespace warren::SharedRandom {

Random& Generator();

// Uniform, both ends included.
float Between(float from, float to);

// A seed that differs each time.
int32_t NewSeed();

} // namespace warren::SharedRandom
