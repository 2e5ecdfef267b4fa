#pragma once

#include "Search.h"

#include "level/LevelDrawing.h"

#include <functional>

namespace warren {

// Moves the things of a drawing about, on the same ground, and keeps what takes more moves to solve. The rabbit and the
// way out stay.
void Vary(LevelDrawing drawing, const SearchLimits& limits, int tries, int32_t seed,
          const std::function<void(const LevelDrawing&, const Solution&)>& onBetter);

} // namespace warren
