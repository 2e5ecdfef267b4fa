#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Hides the mouse while the keyboard or a controller is in use, and lets whoever takes up the mouse find no control
// selected. One serves all canvases, also those that open while the mouse is hidden.
class MouseListener final : public Component {
public:
    // To be called once the component exists; the devices must live longer.
    void ListenTo(const InputDevices& devices) { _devices = &devices; }

    bool IsMouseCursorEnabled() const { return _isCursorEnabled; }
    void SetMouseCursorEnabled(bool isEnabled);
    // While something hangs at the mouse and shows where it is.
    void SetMouseCursorReplaced(bool isReplaced);

    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

private:
    void ShowCursor() const;

    const InputDevices* _devices = nullptr;
    bool _isCursorEnabled = true;
    bool _isCursorReplaced = false;
    Subscription _deviceChanged;
};

} // namespace warren
