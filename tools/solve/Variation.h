#pragma once

#include "Search.h"

#include "level/LevelDrawing.h"

#include <functional>

namespace warren {

// Shuffles the objects of a level drawing, and reports variations that take more moves to solve. The
// ground, the rabbit and the exit stay.
void Vary(LevelDrawing drawing, const SearchLimits& limits, int tries, int32_t seed,
          const std::function<void(const LevelDrawing&, const Solution&)>& onBetter);

} // namespace warren
