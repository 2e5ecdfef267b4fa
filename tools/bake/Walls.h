#pragma once

#include "Painting.h"

namespace warren {

// Walls of stone, metal and ice that join to one body, and fences of wood.
void AddWalls(std::vector<Painting>& paintings);

} // namespace warren
