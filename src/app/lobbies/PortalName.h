#pragma once

#include <string>

namespace warren {

class MessageDisplay;
class Terms;
struct TileObject;

// The name of the portal's destination. Empty if it leads nowhere.
std::string NameOfPortal(const TileObject& portal, const Terms& terms);

// Moves the name above the arch of a portal wall. The name of a portal in the ground isn't moved, because further north
// it would cover the rabbit that comes out.
void PlacePortalName(MessageDisplay& sign, const TileObject& portal);

} // namespace warren
