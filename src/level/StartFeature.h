#pragma once

#include <cstdint>

namespace warren {

// States in which an object can begin a round; the bits of its start feature mask.
enum class StartFeature : uint32_t { OffState = 1, Charmed = 2, Frozen = 4, EngineOffState = 8 };

} // namespace warren
