#pragma once

#include "core/Coordinate.h"
#include "level/TileLayer.h"

#include <string_view>
#include <vector>

namespace warren {

struct EditedLevel;
struct TileObject;

// What occupies a cell at the start of a round: its objects, and parts of neighbours that reach into it.
namespace CellOccupants {

struct Occupant {
    std::string_view entityName;
    TileLayer layer = TileLayer::None; // layer at the start of a round, e.g. `Middle` for raised spikes
    TileLayer ownLayer = TileLayer::None;
    bool isPart = false; // a piston's paddle or a saw's blade, which can't be replaced by another object
    bool isSolid = false;
    bool isGrounded = false;
};

// Everything on the cell except for the object itself and its parts.
std::vector<Occupant> Others(const EditedLevel& level, const TileObject& object, Coordinate cell);

// Whether the cell has no solid occupant, so that a part of the object can reach into it.
bool HasRoom(const EditedLevel& level, const TileObject& object, Coordinate cell);

// Whether nothing on the cell would keep players from entering the object, which is a hole or a portal.
bool IsFreeToEnter(const EditedLevel& level, const TileObject& object, Coordinate cell);

// Whether the object is switched on when a round starts: spikes are raised, for example.
bool StartsOn(const EditedLevel& level, const TileObject& object);
TileLayer StartLayer(const EditedLevel& level, const TileObject& object);

} // namespace CellOccupants

} // namespace warren
