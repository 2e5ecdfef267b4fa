#pragma once

#include "ui/Control.h"

namespace warren {

// Example: page.save->onClick.AddForever([this] { Save(); });
class Button final : public Control {
public:
    Event<> onClick;

    // Acts like a click of the player. Does nothing while the button is disabled.
    void Click();

    void OnPointerClick(const PointerEvent& event) override {
        if (event.button == MouseButton::Left)
            Click();
    }
    void OnSubmit() override { Click(); }
};

} // namespace warren
