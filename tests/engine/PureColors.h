/*
 * Gives tests opaque colours whose channels are 0 or 255, for exact comparison.
 */
#pragma once

#include "engine/graphics/Image.h"

namespace warren {

inline constexpr Pixel Black = {0, 0, 0, 255};
inline constexpr Pixel Red = {255, 0, 0, 255};
inline constexpr Pixel Green = {0, 255, 0, 255};
inline constexpr Pixel Blue = {0, 0, 255, 255};

} // namespace warren
