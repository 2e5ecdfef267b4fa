#pragma once

#include "ui/Control.h"

namespace warren {

//     page.save->onClick.AddForever([this] { Save(); });
class Button final : public Control {
public:
    Event<> onClick;

    // As if the player had clicked it; one that is switched off does nothing.
    void Click();

    void OnPointerClick(const PointerEvent& event) override {
        if (event.button == MouseButton::Left)
            Click();
    }
    void OnSubmit() override { Click(); }
};

} // namespace warren
