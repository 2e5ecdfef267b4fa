#pragma once

#include "Search.h"

#include <functional>
#include <string>

namespace warren {

// Removes one machine at a time and solves the level without it, to find machines that make no difference. Trees and
// walls don't count as machines. The two ends of a burrow are removed together, with their ground.
void SolveWithoutEach(const Level& level, const SearchLimits& limits,
                      const std::function<void(const std::string& missing, const Solution&)>& onSolved);

} // namespace warren
