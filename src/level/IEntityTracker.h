#pragma once

#include "core/Coordinate.h"

#include <memory>

namespace warren {

struct PositionalMovement;
struct Tile;
struct TileObject;

// What tile sets and the background ask about the neighbours of an object, in a stored level and in a running one.
class IEntityTracker {
public:
    virtual ~IEntityTracker() = default;

    // Null when nothing is there.
    virtual const std::shared_ptr<Tile>& TileAtCoordinate(Coordinate coordinate) const = 0;

    // Whether both move as one.
    virtual bool AreGroundsLinked(const TileObject& ground, const TileObject& other) const = 0;

    // The movement that drives the object, which may be that of a group; null when it has none.
    virtual const PositionalMovement* GetPositionalMovement(const TileObject& object) const = 0;
    virtual bool HasPositionalMovement(const TileObject& object) const = 0;
};

} // namespace warren
