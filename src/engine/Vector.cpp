/*
 * Describes a Vector2 as a record with the fields x and y.
 */
#include "engine/Vector.h"

#include "engine/Record.h"

namespace warren {

template<> Record<Vector2> Describe() {
    return {{"x", &Vector2::x}, {"y", &Vector2::y}};
}

} // namespace warren
