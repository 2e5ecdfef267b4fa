#pragma once

#include "core/FloatExtensions.h"

#include <cstdint>

namespace warren {

// Difference of drawing order between two rows of tiles. Entities further south cover those further north, and the
// parts of an entity use the numbers in between.
inline constexpr int32_t SortingOrderSeparation = 100;

inline int32_t SortingOrderForY(float y) {
    return FloatExtensions::RoundToInt(y * -static_cast<float>(SortingOrderSeparation));
}

} // namespace warren
