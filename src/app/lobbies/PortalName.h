#pragma once

#include <string>

namespace warren {

class MessageDisplay;
class Terms;
struct TileObject;

// Where a portal of a lobby leads. Empty for whatever leads nowhere.
std::string NameOfPortal(const TileObject& portal, const Terms& terms);

// Over the arch of a wall, and beside a portal in the ground: north of that stands who has come out, and further south
// may lie a card.
void PlacePortalName(MessageDisplay& sign, const TileObject& portal);

} // namespace warren
