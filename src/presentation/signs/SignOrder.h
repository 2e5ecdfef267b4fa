#pragma once

#include "presentation/SortingLayer.h"

#include <limits>

namespace warren {

// The drawing order of marks on the ground: above everything flat, such as ice and plates, and below
// everything that stands there.
inline constexpr DrawOrder SignOrder = OrderIn(SortingLayer::Middle, std::numeric_limits<int32_t>::min());

} // namespace warren
