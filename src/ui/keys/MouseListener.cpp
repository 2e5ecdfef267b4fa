/*
 * Decides from the mouse, the keys and device changes whether the cursor is visible. One flag
 * stands for the device in use, another for a replaced cursor, and ShowCursor() combines them, so
 * that changing one doesn't undo the other. A left click or a turn of the wheel also deselects
 * buttons and toggles, while any other selection, such as a text field, stays.
 */
#include "ui/keys/MouseListener.h"

#include "core/InputDeviceChangeListener.h"
#include "core/InputExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/SelectionExtensions.h"

#include <SDL2/SDL.h>
#include <utility>

namespace warren {

void MouseListener::OnCreate() {
    _deviceChanged = ListenWhileAlive(*this, InputDeviceChangeListener::OnInputDeviceChanged(),
                                      [this](DeviceClass device, DeviceStyle /*style*/) {
                                          if (device == DeviceClass::Controller)
                                              SetMouseCursorEnabled(false);
                                      });
}

void MouseListener::OnDestroy() {
    _deviceChanged.End();
    // SDL keeps the cursor's state beyond this component's life, so the hiding done for keys is
    // undone here, after the subscription that could repeat it has ended.
    SetMouseCursorEnabled(true);
}

void MouseListener::Update() {
    if (!_devices)
        return;
    const Mouse& mouse = _devices->GetMouse();
    if (mouse.buttons.WasPressed(MouseButton::Left) || mouse.wheel.y != 0) {
        for (Canvas* canvas : GetScene().FindAll<Canvas>()) {
            const SceneObject* selected = canvas->Selected();
            if (SceneObjectExtensions::IsButton(selected) || SceneObjectExtensions::IsToggle(selected))
                LoggingSelector::DeselectCurrent(*canvas, "MouseListener.Update");
        }
    }
    // The mouse is tested first, so it wins in a frame in which a key is also down.
    if (InputExtensions::IsMouseActive(*_devices))
        SetMouseCursorEnabled(true);
    else if (_devices->Keys().IsAnyDown())
        SetMouseCursorEnabled(false);
}

void MouseListener::SetMouseCursorEnabled(bool isEnabled) {
    if (isEnabled == _isCursorEnabled)
        return;
    _isCursorEnabled = isEnabled;
    ShowCursor();
    if (isEnabled)
        return;
    for (Canvas* canvas : GetScene().FindAll<Canvas>())
        canvas->StopHovering();
}

void MouseListener::SetMouseCursorReplaced(bool isReplaced) {
    if (std::exchange(_isCursorReplaced, isReplaced) != isReplaced)
        ShowCursor();
}

void MouseListener::ShowCursor() const {
    SDL_ShowCursor(_isCursorEnabled && !_isCursorReplaced ? SDL_ENABLE : SDL_DISABLE);
}

} // namespace warren
