#pragma once

#include "core/FloatExtensions.h"

#include <cstdint>

namespace warren {

// Whoever stands further south covers who stands further north. The parts of one entity take the orders in between.
inline constexpr int32_t SortingOrderSeparation = 100;

inline int32_t SortingOrderForY(float y) {
    return FloatExtensions::RoundToInt(y * -static_cast<float>(SortingOrderSeparation));
}

} // namespace warren
