#pragma once

#include "engine/input/Controller.h"

#include <map>

namespace warren {

// A virtual controller for tools and tests. The game treats it like a real one.
class DebugDevice {
public:
    DebugDevice();
    DebugDevice(const DebugDevice&) = delete;
    DebugDevice& operator=(const DebugDevice&) = delete;
    ~DebugDevice();

    // Presses the control in the next Update(), and releases it in the one after that. For sticks and triggers, `value`
    // is the deflection from 0 to 1. Move the left stick with the controls for its four directions.
    void SetInput(ControllerControl control, float value = 1) { _currentInput[control] = value; }

    // Call this once per frame, before events are read.
    void Update();
    void Reset();

private:
    using Input = std::map<ControllerControl, float>;

    void Apply(const Input& input) const;

    int _deviceIndex;
    Input _currentInput;
};

} // namespace warren
