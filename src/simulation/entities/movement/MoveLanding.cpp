/*
 * Describes a landing by its position, rounded to four decimals, and the id of its ground, or "no
 * entity" without one.
 */
#include "simulation/entities/movement/MoveLanding.h"

#include "core/VectorExtensions.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

std::string MoveLanding::Description() const {
    const Vector2 place = VectorExtensions::Round(position, 4);
    return "(" + FloatExtensions::ToString(place.x) + ", " + FloatExtensions::ToString(place.y) + ") " +
           (Ground() ? " - " + Ground()->Id() : "no entity");
}

} // namespace warren
