#pragma once

#include <cstdint>

namespace warren {

// How an object begins a round; the bits of its start feature mask.
enum class StartFeature : uint32_t { OffState = 1, Charmed = 2, Frozen = 4, EngineOffState = 8 };

} // namespace warren
