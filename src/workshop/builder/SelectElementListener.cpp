/*
 * Translates key presses into SelectElement() calls of a subclass, which supplies the number of
 * cards and the selected index. At most one action is handled per update.
 */
#include "workshop/builder/SelectElementListener.h"

#include "core/PlayerActionExtensions.h"
#include "engine/Scene.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"

namespace warren {

void SelectElementListener::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
}

void SelectElementListener::UpdateActions(SelectElementActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (ElementCount() < 2)
        return;
    // Tested before the next element, because Shift+Tab contains Tab, the key of that action.
    if (TakePress(actions.previousElement)) {
        SelectNeighbour(-1);
    } else if (TakePress(actions.nextElement)) {
        SelectNeighbour(1);
    } else if (TakePress(actions.selectElement)) {
        const InputDevices& devices = *KeyListenerManager::Find(GetScene())->Devices();
        const int index = PlayerActionExtensions::GetBindingIndexPressed(actions.selectElement, devices);
        // Key 1 is binding 0 and key 0 is binding 9, so with three cards the keys from 4 on do
        // nothing.
        if (index >= 0 && index < ElementCount())
            SelectElement(index);
    }
}

void SelectElementListener::SelectNeighbour(int step) {
    const int count = ElementCount();
    const int selected = SelectedElement();
    // Adding the count avoids a negative remainder: with 5 cards, one step back from 0 gives (0 -
    // 1 + 5) % 5 = 4.
    SelectElement(selected < 0 ? 0 : (selected + step + count) % count);
}

} // namespace warren
