#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Raises an event for each click or tap on the screen, with its position in pixels. Ignores additional fingers.
class TouchListener final : public Component {
public:
    Event<Vector2> onTouch;
    const InputDevices* devices = nullptr; // set by whoever adds this component; without it, there are no events

    void Update() override;
};

} // namespace warren
