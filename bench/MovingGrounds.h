#pragma once

#include "level/Level.h"

#include <memory>

namespace warren {

// A square level full of grounds that move to and fro. In the northern half they do it in groups of 4 x 4, in the
// southern one each for itself, and some carry gold.
std::shared_ptr<Level> MakeLevelOfMovingGrounds(int side);

} // namespace warren
