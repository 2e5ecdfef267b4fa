#pragma once

#include "Search.h"

#include "level/LevelDrawing.h"

#include <functional>

namespace warren {

// Shuffles the objects of a level drawing, but not the ground, the rabbit and the exit. Reports each variation that
// takes more moves to solve than all variations before it.
void Vary(LevelDrawing drawing, const SearchLimits& limits, int tries, int32_t seed,
          const std::function<void(const LevelDrawing&, const Solution&)>& onBetter);

} // namespace warren
