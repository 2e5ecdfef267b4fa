#include "app/menu/items/NumberKeys.h"

namespace warren {

namespace {

// Above the letters as on the number pad they begin with 1 and end with 0.
Key DigitKey(Key one, int digit) {
    return static_cast<Key>(static_cast<int>(one) + (digit + 9) % 10);
}

} // namespace

NumberKeysActionSet::NumberKeysActionSet() {
    constexpr Key OneOfPad = static_cast<Key>(static_cast<int>(Key::KeypadEnter) + 1);
    for (int digit = 0; digit < 10; ++digit)
        digits.push_back({"Digit", {DigitKey(Key::Digit1, digit), DigitKey(OneOfPad, digit)}});
}

std::vector<PlayerAction*> NumberKeysActionSet::All() {
    std::vector<PlayerAction*> all = {&backspace};
    for (PlayerAction& digit : digits)
        all.push_back(&digit);
    return all;
}

void NumberKeys::UpdateActions(NumberKeysActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (TakePress(actions.backspace))
        onBackspace.Raise();
    for (size_t digit = 0; digit < actions.digits.size(); ++digit) {
        if (TakePress(actions.digits[digit]))
            onDigit.Raise(static_cast<int>(digit));
    }
}

} // namespace warren
