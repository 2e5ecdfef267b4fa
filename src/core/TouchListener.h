#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Raises an event for each click or first touch anywhere on the screen, with its position in pixels.
class TouchListener final : public Component {
public:
    Event<Vector2> onTouch;
    const InputDevices* devices = nullptr; // must be set by the owner of the screen

    void Update() override;
};

} // namespace warren
