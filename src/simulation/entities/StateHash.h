#pragma once

#include "core/VectorExtensions.h"
#include "engine/Reproducible.h"
#include "engine/SceneObject.h"

// Helpers for the state hashes in replays. VectorExtensions::Description() rounds positions in the same way.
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
