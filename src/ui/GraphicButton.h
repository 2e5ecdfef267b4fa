#pragma once

#include "engine/Color.h"
#include "ui/Button.h"
#include "ui/Graphic.h"

#include <string>

namespace warren {

class Label;

// A button that is only a text or a picture, and shows its state by its colour. Unlike a click, a key triggers it even
// while it is disabled.
class GraphicButton final : public Control {
public:
    Event<> onClick;
    Color normalColor; // initially the colour of the graphic
    Color pressedColor;
    Color highlightColor;

    static const Record<GraphicButton>& Settings();

    Label* Text() const;

    void OnCreate() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { onClick.Raise(); }

    // Applies the colour of the current state. Call this after changing one of the colours.
    void ShowColor() const;

private:
    std::string _pressedName = "altText";
    std::string _highlightName = "chosenText";
};

} // namespace warren
