#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Tells each click or first touch anywhere on the screen, with its place in pixels.
class TouchListener final : public Component {
public:
    Event<Vector2> onTouch;
    const InputDevices* devices = nullptr; // set by whoever owns the screen

    void Update() override;
};

} // namespace warren
