#pragma once

#include "engine/input/Controller.h"

#include <map>

namespace warren {

// A controller that nobody holds: tools and tests press its buttons. The game can't tell it from a real one.
class DebugDevice {
public:
    DebugDevice();
    DebugDevice(const DebugDevice&) = delete;
    DebugDevice& operator=(const DebugDevice&) = delete;
    ~DebugDevice();

    // Holds the control during the next update, and lets it go in the one after. A value below 1 presses a stick or a
    // trigger only so far. The left stick goes by its four directions.
    void SetInput(ControllerControl control, float value = 1) { _currentInput[control] = value; }

    // Once a frame, before the events are read.
    void Update();
    void Reset();

private:
    using Input = std::map<ControllerControl, float>;

    void Apply(const Input& input) const;

    int _deviceIndex;
    Input _currentInput;
};

} // namespace warren
