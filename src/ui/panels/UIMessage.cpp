/*
 * Puts a message bubble above an element, as an object of its own under the canvas root.
 * DisplayUIMessage() sets everything up once; then the bubble's updates advance the message, and
 * destroy the object when the message is no longer shown or the element is gone.
 */
#include "ui/panels/UIMessage.h"

#include "engine/Scene.h"
#include "ui/Canvas.h"

#include <vector>

namespace warren {

MessageDisplay& DisplayUIMessage(const Element& element, std::string_view message, float duration,
                                 Vector2 relativePosition, std::optional<Color> color, bool localized) {
    constexpr float UnitsPerTile = 54;
    constexpr float OverElement = 26;
    constexpr Vector2 Rise = {0, 5};
    constexpr float Margin = 8;
    const Canvas& canvas = *element.GetCanvas();
    SceneObject& object = element.GetScene().Create("message", &canvas.Root().Owner());
    object.AddComponent<Element>().isTouchable = false;
    UIMessage& bubble = object.AddComponent<UIMessage>();
    MessageDisplay& display = bubble._display.emplace(canvas.Media().fonts, canvas.Media().terms);
    display.scale = UnitsPerTile;
    display.DisplayMessage(message, color, localized);
    if (duration > 0)
        display.FadeOutAfterDelay(duration);
    bubble._element = &element;

    const Rect place = element.RectOnCanvas();
    const Vector2 size = canvas.Root().Size();
    display.room = Rect{Margin, Margin, size.x - 2 * Margin, size.y - 2 * Margin};
    // For an element with x 100, width 40 and YMax() 200, the origin is (120, 226) plus the
    // offset. It isn't computed again, so the bubble doesn't follow an element that moves.
    bubble._origin = Vector2{place.x + place.width / 2, place.YMax() + OverElement} + relativePosition;
    display.Bounce({}, Rise);
    // The display belongs to the bubble, so the reference is valid only until the bubble is
    // destroyed.
    return display;
}

// Runs in real time, because the game may be paused.
void UIMessage::Update() {
    _display->Update(GetScene().clock.unscaledDelta);
    if (!_display->IsShown() || !_element)
        GetScene().Destroy(Owner());
}

void UIMessage::Draw(const Painter& painter) {
    std::vector<Rect> none; // no areas to avoid: the bubble is in front of everything
    _display->Draw(painter.list, _origin, painter.order, painter.pixelsPerUnit, none);
}

} // namespace warren
