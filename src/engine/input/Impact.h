#pragma once

#include <cstdint>

namespace warren {

// Strength of a short vibration of the controller.
enum class Impact : uint8_t { Tick, Light, Medium, Heavy };

} // namespace warren
