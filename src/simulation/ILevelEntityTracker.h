#pragma once

#include "core/Coordinate.h"
#include "engine/Vector.h"

#include <string_view>
#include <vector>

namespace warren {

class LevelEntity;

// Converts between positions and cells. A tile is one unit wide, and its coordinate is the lower left corner.
struct LevelGrid {
    static Vector2 CenterForCoordinate(Coordinate coordinate) {
        return {static_cast<float>(coordinate.x) + 0.5f, static_cast<float>(coordinate.y) + 0.5f};
    }
    static Coordinate CoordinateAt(Vector2 position);
};

// Finds the entities of a level by id, name and start cell. This read-only interface is all that drawing code and the
// builder see of the level environment.
class ILevelEntityTracker : public LevelGrid {
public:
    using Entities = std::vector<LevelEntity*>;

    virtual ~ILevelEntityTracker() = default;

    virtual LevelEntity* EntityWithObjectId(std::string_view id) const = 0;
    virtual LevelEntity* EntityWithName(std::string_view entityName) const = 0;

    // Entities whose tile objects start in this cell. Copy the list before entities are added or removed.
    virtual const Entities& EntitiesWithStartCoordinate(Coordinate coordinate) const = 0;
    virtual LevelEntity* GroundEntityAtStartCoordinate(Coordinate coordinate) const = 0;
};

} // namespace warren
