/*
 * Turns listening on and off by creating and destroying the action set; a filled action list is
 * what counts as listening. Enabling the component asks the manager whether its layer is active,
 * and later layer changes arrive through SetKeyListeningEnabled().
 */
#include "ui/keys/KeyListener.h"

#include "engine/SceneObject.h"
#include "ui/keys/KeyListenerManager.h"

namespace warren {

void KeyListenerBase::OnEnable() {
    static uint64_t order = 0;
    _enabledOrder = ++order;
    _manager = KeyListenerManager::Find(GetScene());
    SetKeyListeningEnabled(_manager && _manager->IsActive(keyListenerLayer));
}

void KeyListenerBase::OnDisable() {
    SetKeyListeningEnabled(false);
}

void KeyListenerBase::SetKeyListeningEnabled(bool isEnabled) {
    if (isEnabled == IsListening() || (isEnabled && !IsActiveAndEnabled()))
        return;
    if (!isEnabled) {
        for (PlayerAction* action : _actions)
            action->Ignore();
        _actions.clear();
        DestroyActionSet();
        return;
    }
    if (!_manager)
        _manager = KeyListenerManager::Find(GetScene());
    if (!_manager)
        return;
    _actions = CreateActionSet();
    // Add() may replace default keys in `_actions`, so the list is filled before it, and
    // OnActionSetCreated() runs after it to see the final bindings.
    _manager->Add(*this);
    OnActionSetCreated();
    _manager->IgnoreHeldKeys(*this); // called last, because it needs the final bindings
}

bool KeyListenerBase::Take(PlayerAction& action) {
    _manager->TakeFromOthers(*this, action);
    return true;
}

} // namespace warren
