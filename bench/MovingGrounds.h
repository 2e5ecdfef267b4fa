#pragma once

#include "level/Level.h"

#include <memory>

namespace warren {

// A square level full of ground that moves back and forth. In the northern half it moves in groups of 4 x 4 tiles. In
// the southern half each tile moves separately, and some carry gold.
std::shared_ptr<Level> MakeLevelOfMovingGrounds(int side);

} // namespace warren
