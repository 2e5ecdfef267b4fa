#pragma once

#include "engine/input/Controller.h"

#include <bitset>

namespace warren {

// A controller that nobody holds: tools and tests press its buttons. The game can't tell it from a real one.
class DebugDevice {
public:
    DebugDevice();
    DebugDevice(const DebugDevice&) = delete;
    DebugDevice& operator=(const DebugDevice&) = delete;
    ~DebugDevice();

    // Pressed during the next update, and let go in the one after. The left stick goes by its four directions.
    void SetInput(ControllerControl control) { _next.set(static_cast<size_t>(control)); }

    // Once a frame, before the events are read.
    void Update();
    void Reset();

private:
    void Apply(const std::bitset<ControllerControlCount>& pressed) const;

    int _deviceIndex;
    std::bitset<ControllerControlCount> _next;
};

} // namespace warren
