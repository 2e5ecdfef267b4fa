#pragma once

#include "builder/kinds/TileObjectOption.h"
#include "level/Movement.h"

#include <cstdint>
#include <memory>

namespace warren {

class BuilderOperation;
struct EditedLevel;
struct TileObject;

// How fast an object moves or rotates. Without a setting, the object has the default speed of its kind.
namespace Speeds {

inline constexpr int32_t Slowest = 1;
inline constexpr int32_t Fastest = 3;

// `type` is `Speed` or `RotationSpeed`.
int32_t Of(const EditedLevel& level, const TileObject& object, TileObjectOption type);
// Null if the object has this speed already.
std::unique_ptr<BuilderOperation> Set(const EditedLevel& level, const TileObject& object, TileObjectOption type,
                                      int32_t speed);

RotationalMovement RotationOf(const TileObject& object);

} // namespace Speeds

} // namespace warren
