#pragma once

#include "core/Coordinate.h"
#include "core/Direction.h"

namespace warren {

class LevelEnvironment;

// Moves the player's rabbit into the portal that it comes from, so that it can step out. Returns false if no open way
// leads from there to the lobby's start: the rabbit then stays at the start, because it could only hop back into the
// portal.
bool BeginInPortal(LevelEnvironment& lobby, Coordinate portal, Direction exit);

} // namespace warren
