#include "app/menu/items/NumberKeys.h"

#include "ui/keys/KeyListenerManager.h"

#include <optional>

namespace warren {

namespace {

constexpr Key OneOfPad = static_cast<Key>(static_cast<int>(Key::KeypadEnter) + 1);

// In both rows of digit keys, 1 is the first and 0 the last.
std::optional<int> DigitOf(Key key) {
    for (const Key one : {Key::Digit1, OneOfPad}) {
        const int place = static_cast<int>(key) - static_cast<int>(one);
        if (place >= 0 && place < 10)
            return (place + 1) % 10;
    }
    return std::nullopt;
}

} // namespace

NumberKeysActionSet::NumberKeysActionSet() {
    for (const Key one : {Key::Digit1, OneOfPad}) {
        for (int place = 0; place < 10; ++place)
            type.bindings.emplace_back(static_cast<Key>(static_cast<int>(one) + place));
    }
}

// Handles all keys pressed since the last frame, in their order, so that fast typing works.
void NumberKeys::UpdateActions(NumberKeysActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (!TakePress(actions.type))
        return;
    for (const Key key : KeyListenerManager::Find(GetScene())->Devices()->PressedKeys()) {
        if (const std::optional<int> digit = DigitOf(key))
            onDigit.Raise(*digit);
        else if (key == Key::Backspace)
            onBackspace.Raise();
    }
}

} // namespace warren
