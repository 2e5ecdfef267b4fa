#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Hides the mouse cursor while a keyboard or controller is in use, and clears the selection when the mouse is used
// again. One object serves all canvases, even those that open later.
class MouseListener final : public Component {
public:
    // Call this after the component is created. The devices must outlive it.
    void ListenTo(const InputDevices& devices) { _devices = &devices; }

    bool IsMouseCursorEnabled() const { return _isCursorEnabled; }
    void SetMouseCursorEnabled(bool isEnabled);
    // Hides the cursor while something else is attached to the mouse and shows its position.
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
