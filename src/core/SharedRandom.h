#pragma once

#include "engine/Reproducible.h"

// Random numbers for effects, sounds and menus, which replays don't reproduce. The simulation must never use them.
namespace warren::SharedRandom {

Random& Generator();

// A uniformly distributed number from `from` to `to`, including both.
float Between(float from, float to);

// A random seed.
int32_t NewSeed();

} // namespace warren::SharedRandom
