#pragma once

#include <cstdint>

namespace warren {

// A short pulse that the player feels in the hands.
enum class Impact : uint8_t { Tick, Light, Medium, Heavy };

} // namespace warren
