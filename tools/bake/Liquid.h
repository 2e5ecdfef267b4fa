#pragma once

#include "Painting.h"

namespace warren {

// Adds what surrounds the land: the liquid, the "sand" in shallow places, the earth below the surface, and light
// reflections. The images "light_*" are drawn over everything flat.
void AddLiquid(std::vector<Painting>& paintings);

} // namespace warren
