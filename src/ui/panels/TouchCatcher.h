#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

namespace warren {

// Lies behind something that has opened, and keeps touches from everything further back.
class TouchCatcher final : public Component, public InputListener {
public:
    Event<> onTouch;

    bool Wants(Gesture) const override { return true; }
    void OnPointerClick(const PointerEvent&) override { onTouch.Raise(); }
};

} // namespace warren
