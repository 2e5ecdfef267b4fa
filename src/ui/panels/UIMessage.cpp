#include "ui/panels/UIMessage.h"

#include "engine/Scene.h"
#include "ui/Canvas.h"

#include <vector>

namespace warren {

namespace {

constexpr float UnitsPerTile = 54;
constexpr float Distance = 26; // of its middle from the edge of the element
constexpr float Rise = 5;
constexpr float Height = 40;
constexpr float Margin = 8;

} // namespace

MessageDisplay& DisplayUIMessage(const Element& element, std::string_view message, float duration,
                                 Vector2 relativePosition, std::optional<Color> color, bool localized) {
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
    display.room.left = Margin;
    display.room.right = size.x - Margin;
    const bool isBelow = place.YMax() + Distance + Height / 2 > size.y;
    display.side = {0, isBelow ? -1.f : 1.f};
    bubble._origin = {place.x + place.width / 2, (isBelow ? place.y : place.YMax()) + display.side.y * Distance};
    bubble._origin = bubble._origin + relativePosition;
    display.Bounce({}, display.side * Rise);
    return display;
}

// In real time: it may be about a game that stands still.
void UIMessage::Update() {
    _display->Update(GetScene().clock.unscaledDelta);
    if (!_display->IsShown() || !_element)
        GetScene().Destroy(Owner());
}

void UIMessage::Draw(const Painter& painter) {
    std::vector<Rect> none; // it stands over all others
    _display->Draw(painter.list, _origin, painter.order, painter.pixelsPerUnit, none);
}

} // namespace warren
