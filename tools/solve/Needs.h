#pragma once

#include "Search.h"

#include <functional>
#include <string>

namespace warren {

// Solves the level again without each of its machines, to find those that make no difference. Trees and walls don't
// count as machines. The two ends of a burrow are removed together, with their ground.
void SolveWithoutEach(const Level& level, const SearchLimits& limits,
                      const std::function<void(const std::string& missing, const Solution&)>& onSolved);

} // namespace warren
