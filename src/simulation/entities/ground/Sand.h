#pragma once

#include "core/Coordinate.h"

namespace warren {

class LevelEnvironment;

// The sandbank around solid ground that stands still. It is all that decides how deep something sinks.
namespace Sand {

bool IsStillGround(const LevelEnvironment& environment, Coordinate coordinate);
bool IsAtCoordinate(const LevelEnvironment& environment, Coordinate coordinate);

} // namespace Sand

} // namespace warren
