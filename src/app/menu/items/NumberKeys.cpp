#include "app/menu/items/NumberKeys.h"

#include "core/PlayerActionExtensions.h"
#include "ui/keys/KeyListenerManager.h"

namespace warren {

void NumberKeys::UpdateActions(NumberKeysActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (TakePress(actions.backspace)) {
        onBackspace.Raise();
    } else if (TakePress(actions.digit)) {
        const KeyListenerManager& keys = *KeyListenerManager::Find(GetScene());
        onDigit.Raise(PlayerActionExtensions::GetBindingIndexPressed(actions.digit, *keys.Devices()));
    }
}

} // namespace warren
