#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

struct NumberKeysActionSet {
    PlayerAction type{"Type", {Key::Backspace}}; // and all digits

    NumberKeysActionSet();
    std::array<PlayerAction*, 1> All() { return {&type}; }
};

// Types a number on a page that has buttons for the digits instead of a text field.
class NumberKeys final : public KeyListener<NumberKeysActionSet> {
public:
    Event<int> onDigit;
    Event<> onBackspace;

private:
    void UpdateActions(NumberKeysActionSet& actions) override;
};

} // namespace warren
