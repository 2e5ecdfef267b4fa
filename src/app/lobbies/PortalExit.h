#pragma once

#include "core/Coordinate.h"
#include "core/Direction.h"

namespace warren {

class LevelEnvironment;

// Whoever comes through a portal of a lobby begins in it, and steps out. False when no open way leads from there to
// where the lobby begins: he would only come back into the portal, again and again. So he begins there instead.
bool BeginInPortal(LevelEnvironment& lobby, Coordinate portal, Direction exit);

} // namespace warren
