#pragma once

#include "core/Coordinate.h"
#include "engine/Vector.h"

#include <string_view>
#include <vector>

namespace warren {

class LevelEntity;

// A tile is one unit, and its cell is the lower left corner.
struct LevelGrid {
    static Vector2 CenterForCoordinate(Coordinate coordinate) {
        return {static_cast<float>(coordinate.x) + 0.5f, static_cast<float>(coordinate.y) + 0.5f};
    }
    static Coordinate CoordinateAt(Vector2 position);
};

// Who stands where on the grid of a level. To ask changes nothing and needs no tick, so it is all that those see who
// draw a level or build one.
class ILevelEntityTracker : public LevelGrid {
public:
    using Entities = std::vector<LevelEntity*>;

    virtual ~ILevelEntityTracker() = default;

    virtual LevelEntity* EntityWithObjectId(std::string_view id) const = 0;
    virtual LevelEntity* EntityWithName(std::string_view entityName) const = 0;

    // By the cell where their tile objects start. Must be copied before entities come or go.
    virtual const Entities& EntitiesWithStartCoordinate(Coordinate coordinate) const = 0;
    virtual LevelEntity* GroundEntityAtStartCoordinate(Coordinate coordinate) const = 0;
};

} // namespace warren
