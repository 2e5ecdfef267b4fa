/*
 * Turns the state of a control into the colour of the graphic on the same object. OnCreate
 * collects the three colours, and from then on each state change runs ShowColor.
 */
#include "ui/GraphicButton.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"

namespace warren {

const Record<GraphicButton>& GraphicButton::Settings() {
    static const Record<GraphicButton> Fields = {Control::Settings(),
                                                 {"pressedColor", &GraphicButton::_pressedName},
                                                 {"highlightColor", &GraphicButton::_highlightName}};
    return Fields;
}

Label* GraphicButton::Text() const {
    return GetComponent<Label>();
}

void GraphicButton::OnCreate() {
    Control::OnCreate();
    const ColorPalette& palette = MediaOf(*this).palette;
    pressedColor = palette.Get(_pressedName);
    highlightColor = palette.Get(_highlightName);
    // Must be read before ShowColor runs for the first time, because that overwrites the graphic's
    // colour.
    if (const Graphic* graphic = GetComponent<Graphic>())
        normalColor = graphic->GetColor();
    onStateChanged.AddForever([this](State) { ShowColor(); });
}

void GraphicButton::ShowColor() const {
    Graphic* graphic = GetComponent<Graphic>();
    if (!graphic)
        return;
    const State state = GetState();
    const bool isPressed = state == State::Pressed;
    const bool isHighlighted = state == State::Highlighted || state == State::Selected;
    // Pressed wins over highlighted, and selected looks like highlighted. Every other state falls
    // back to the normal colour.
    graphic->SetColor(isPressed ? pressedColor : isHighlighted ? highlightColor : normalColor);
    // Set only while a state colour is shown, and reset with the normal colour.
    if (Label* text = Text())
        text->isOneColored = isPressed || isHighlighted;
}

void GraphicButton::OnPointerClick(const PointerEvent& event) {
    if (event.button == MouseButton::Left && IsInteractable())
        onClick.Raise();
}

} // namespace warren
