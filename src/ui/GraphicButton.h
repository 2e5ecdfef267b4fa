#pragma once

#include "engine/Color.h"
#include "ui/Button.h"
#include "ui/Graphic.h"

#include <string>

namespace warren {

class Label;

// A button that is only a text or a picture, and shows its state by its colour. A key presses it even while it is
// switched off: whoever leads the keys there means it.
class GraphicButton final : public Control {
public:
    Event<> onClick;
    Color normalColor; // at first that of the graphic
    Color pressedColor;
    Color highlightColor;

    static const Record<GraphicButton>& Settings();

    Label* Text() const;

    void OnCreate() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override { onClick.Raise(); }

    // Takes on the colour of its state, after one has been changed.
    void ShowColor() const;

private:
    std::string _pressedName = "altText";
    std::string _highlightName = "chosenText";
};

} // namespace warren
