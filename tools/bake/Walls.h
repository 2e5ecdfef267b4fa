#pragma once

#include "Painting.h"

namespace warren {

// Adds walls of stone, metal and ice, which are joined to their neighbours, and wooden fences.
void AddWalls(std::vector<Painting>& paintings);

} // namespace warren
