#pragma once

#include "core/Coordinate.h"

namespace warren {

class LevelEnvironment;

// Finds the shallow sand around solid ground that can't move. Entities sink less deep there.
namespace Sand {

bool IsStillGround(const LevelEnvironment& environment, Coordinate coordinate);
bool IsAtCoordinate(const LevelEnvironment& environment, Coordinate coordinate);

} // namespace Sand

} // namespace warren
