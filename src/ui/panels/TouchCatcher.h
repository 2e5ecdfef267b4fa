#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

namespace warren {

// Lies behind a window that has opened, and blocks touches on everything further back.
class TouchCatcher final : public Component, public InputListener {
public:
    Event<> onTouch;

    bool Wants(Gesture) const override { return true; }
    void OnPointerClick(const PointerEvent&) override { onTouch.Raise(); }
};

} // namespace warren
