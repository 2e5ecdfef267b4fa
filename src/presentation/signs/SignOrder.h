#pragma once

#include "presentation/SortingLayer.h"

#include <limits>

namespace warren {

// On the ground: over ice, plates and all else that is flat, under whoever stands there.
inline constexpr DrawOrder SignOrder = OrderIn(SortingLayer::Middle, std::numeric_limits<int32_t>::min());

} // namespace warren
