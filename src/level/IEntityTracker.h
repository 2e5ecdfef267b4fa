#pragma once

#include "core/Coordinate.h"

#include <memory>

namespace warren {

struct PositionalMovement;
struct Tile;
struct TileObject;

// Answers questions about an object's neighbours, for tile sets and the background. Stored levels and running levels
// implement it.
class IEntityTracker {
public:
    virtual ~IEntityTracker() = default;

    // Null if there is no tile.
    virtual const std::shared_ptr<Tile>& TileAtCoordinate(Coordinate coordinate) const = 0;

    // Whether both grounds belong to the same group, and so move together.
    virtual bool AreGroundsLinked(const TileObject& ground, const TileObject& other) const = 0;

    // The movement of the object or of its group; null if it has none.
    virtual const PositionalMovement* GetPositionalMovement(const TileObject& object) const = 0;
    virtual bool HasPositionalMovement(const TileObject& object) const = 0;
};

} // namespace warren
