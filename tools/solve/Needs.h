#pragma once

#include "Search.h"

#include <functional>
#include <string>

namespace warren {

// Solves the level once more for each machine in it, which is then missing: where that changes nothing, it is in the
// way. Trees and walls are no machines; the two ends of a burrow are one, with their ground.
void SolveWithoutEach(const Level& level, const SearchLimits& limits,
                      const std::function<void(const std::string& missing, const Solution&)>& onSolved);

} // namespace warren
