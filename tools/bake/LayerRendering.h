#pragma once

#include "Synthesizer.h"

#include <cstdint>
#include <vector>

namespace warren {

// Renders one layer until it can't be heard any more. `note` is null unless the layer belongs to an instrument.
std::vector<double> RenderLayer(const SoundLayer& layer, const SoundNote* note, double loopLength, int32_t seed);

} // namespace warren
