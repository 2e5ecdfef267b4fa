#pragma once

#include "Painting.h"

namespace warren {

// What surrounds the land: the liquid, the "sand" that shimmers through where it is shallow, the earth that goes down
// into it, and glitter that scrolls over them. "light_*" are laid over all that is flat.
void AddLiquid(std::vector<Painting>& paintings);

} // namespace warren
