#include "core/TouchListener.h"

namespace warren {

void TouchListener::Update() {
    if (!devices)
        return;
    const Mouse& mouse = devices->GetMouse();
    const std::vector<Touch>& touches = devices->Touches();
    if (!touches.empty() && touches.front().hasBegun)
        onTouch.Raise(touches.front().position);
    else if (mouse.buttons.WasPressed(MouseButton::Left) || mouse.buttons.WasPressed(MouseButton::Right))
        onTouch.Raise(mouse.position);
}

} // namespace warren
