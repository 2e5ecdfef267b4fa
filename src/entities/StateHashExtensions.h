#pragma once

#include "core/VectorExtensions.h"
#include "engine/Reproducible.h"
#include "entities/LevelEntity.h"

// How a position enters the state that replays compare: rounded to 4 decimals.
namespace warren::StateHashExtensions {

inline int32_t RoundedPositionHash(const LevelEntity& entity) {
    const Vector2 position = VectorExtensions::Round(entity.WorldCenter(), 4);
    return FloatHash(position.x) ^ FloatHash(position.y);
}

inline std::string RoundedPositionString(const LevelEntity& entity) {
    return VectorExtensions::Description(entity.WorldCenter());
}

} // namespace warren::StateHashExtensions
