#pragma once

#include <string>

namespace warren {

struct TileObject;

// Where a portal of a lobby leads, in the language that is spoken now. Empty for whatever leads nowhere.
std::string NameOfPortal(const TileObject& portal);

// Over the arch of a wall, and low over a portal in the ground, where the rabbit steps out.
float HeightOfPortalName(const TileObject& portal);

} // namespace warren
