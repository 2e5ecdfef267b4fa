#pragma once

#include "Painting.h"

namespace warren {

// What surrounds the land, from the deepest up: "abyss", the "sand" below shallow places, and two layers of liquid that
// scroll over each other; "light" goes over everything flat. Also the earth that goes down into it.
void AddLiquid(std::vector<Painting>& paintings);

} // namespace warren
