#include "ui/panels/UIMessage.h"

#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Picture.h"

namespace warren {

namespace {

constexpr float Bob = 5;

} // namespace

void UIMessage::LateUpdate() {
    _display->Update(GetScene().clock.unscaledDelta);
    if (_over) {
        _place = _over->MiddleOnCanvas() + _relativePosition;
    }
    if (!_over || !_display->IsShown())
        GetScene().Destroy(Owner());
}

void UIMessage::Draw(const Painter& painter) {
    _display->Draw(painter.list, _place, painter.order, painter.pixelsPerUnit);
}

MessageDisplay& DisplayUIMessage(const Element& over, std::string_view message, Vector2 relativePosition,
                                 RealSeconds duration, std::optional<Color> color, bool localized) {
    Canvas& canvas = *over.GetCanvas();
    auto& shown = canvas.Make<UIMessage>("ui_message");
    shown._over = &over;
    shown._relativePosition = relativePosition;
    shown._display = std::make_unique<MessageDisplay>(canvas.Media().fonts, canvas.Media().terms);
    shown._display->scale = Picture::UnitsPerTile;
    shown._display->Bounce({}, {0, Bob});
    shown._display->DisplayMessage(message, color, localized);
    if (duration.seconds > 0)
        shown._display->FadeOutAfterDelay(duration.seconds);
    return *shown._display;
}

} // namespace warren
