#pragma once

#include "core/Coordinate.h"
#include "level/TileLayer.h"

#include <string_view>
#include <vector>

namespace warren {

struct EditedLevel;
struct TileObject;

// What fills a cell at the start of a round: its objects, and the parts that others reach into it.
namespace CellOccupants {

struct Occupant {
    std::string_view entityName;
    TileLayer layer = TileLayer::None; // where it begins; raised spikes stand among what is solid
    TileLayer ownLayer = TileLayer::None;
    bool isPart = false; // a paddle or a blade: there is no object that one could replace
    bool isSolid = false;
    bool isGrounded = false;
};

// All but the object itself and its parts.
std::vector<Occupant> Others(const EditedLevel& level, const TileObject& object, Coordinate cell);

// Whether a part of the object could stand on the cell.
bool HasRoom(const EditedLevel& level, const TileObject& object, Coordinate cell);

// Whether nothing stands there that keeps others from going into the object.
bool IsFreeToEnter(const EditedLevel& level, const TileObject& object, Coordinate cell);

// As its entity would.
bool StartsOn(const EditedLevel& level, const TileObject& object);
TileLayer StartLayer(const EditedLevel& level, const TileObject& object);

} // namespace CellOccupants

} // namespace warren
