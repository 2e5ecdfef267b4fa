#pragma once

#include "ui/keys/KeyListener.h"

#include <vector>

namespace warren {

struct NumberKeysActionSet {
    std::vector<PlayerAction> digits; // one for each: who types quickly holds two at once
    PlayerAction backspace{"Backspace", {Key::Backspace}};

    NumberKeysActionSet();
    std::vector<PlayerAction*> All();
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
