#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

struct NumberKeysActionSet {
    PlayerAction type{"Type", {Key::Backspace}}; // the constructor adds the digits

    NumberKeysActionSet();
    std::array<PlayerAction*, 1> All() { return {&type}; }
};

// Lets the player also use the keyboard on a page that has a button for each digit instead of a text field.
class NumberKeys final : public KeyListener<NumberKeysActionSet> {
public:
    Event<int> onDigit;
    Event<> onBackspace;

private:
    void UpdateActions(NumberKeysActionSet& actions) override;
};

} // namespace warren
