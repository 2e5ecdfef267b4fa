#pragma once

#include "Painting.h"

namespace warren {

// Low walls of wood, stone and metal that join to one body.
void AddWalls(std::vector<Painting>& paintings);

} // namespace warren
