#pragma once

#include "Synthesizer.h"

#include <cstdint>
#include <vector>

namespace warren {

// One layer, or one note of an instrument's layer, from its beginning until it can't be heard.
std::vector<double> RenderLayer(const SoundLayer& layer, const SoundNote* note, double loopLength, int32_t seed);

} // namespace warren
