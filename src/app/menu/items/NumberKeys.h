#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

struct NumberKeysActionSet {
    PlayerAction digit{"Digit",
                       {Key::Digit0, Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4, Key::Digit5, Key::Digit6,
                        Key::Digit7, Key::Digit8, Key::Digit9}};
    PlayerAction backspace{"Backspace", {Key::Backspace}};
    std::array<PlayerAction*, 2> All() { return {&digit, &backspace}; }
};

// A number typed where there are keys to press instead of a text field.
class NumberKeys final : public KeyListener<NumberKeysActionSet> {
public:
    Event<int> onDigit;
    Event<> onBackspace;

private:
    void UpdateActions(NumberKeysActionSet& actions) override;
};

} // namespace warren
