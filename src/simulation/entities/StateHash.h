#pragma once

#include "core/VectorExtensions.h"
#include "engine/Reproducible.h"
#include "engine/SceneObject.h"

// Parts of the state hashes that replays compare. VectorExtensions::Description writes positions out the same way.
namespace warren {

inline int32_t RoundedPositionHash(Vector2 position) {
    const Vector2 rounded = VectorExtensions::Round(position, 4);
    return FloatHash(rounded.x) ^ FloatHash(rounded.y);
}

inline Vector2 PositionOf(const SceneObject& object) {
    const Vector3 position = object.Position();
    return {position.x, position.y};
}

} // namespace warren
