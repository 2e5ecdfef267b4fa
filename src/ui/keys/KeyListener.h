#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/input/PlayerAction.h"
#include "ui/keys/IKeyListener.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace warren {

class KeyListenerManager;

// What all listeners with a set of actions share. The KeyListenerManager asks them once a frame, those first that were
// enabled last: what came later lies on top.
class KeyListenerBase : public Component, public IKeyListener {
public:
    void OnEnable() override;
    void OnDisable() override;

    // Has no effect on a listener that is switched off: it looks at the active layer when it is switched on.
    void SetKeyListeningEnabled(bool isEnabled) override;
    bool IsListening() const { return !_actions.empty(); }

protected:
    // Whether the action was pressed, or released, in this frame. To ask is to take: listeners further below are told
    // nothing of that press. So ask for it last, once everything else says yes.
    bool TakePress(PlayerAction& action) { return action.WasPressed() && Take(action); }
    bool TakeRelease(PlayerAction& action) { return action.WasReleased() && Take(action); }

private:
    friend class KeyListenerManager;

    virtual std::vector<PlayerAction*> CreateActionSet() = 0;
    virtual void DestroyActionSet() = 0;
    virtual void HearActionSet() = 0;
    virtual void OnActionSetCreated() {}

    bool Take(PlayerAction& action);

    Ref<KeyListenerManager> _manager;
    std::vector<PlayerAction*> _actions;
    uint64_t _enabledOrder = 0;
};

// Listens with a set of actions of its own: any class with an `All()` that gives pointers to its PlayerActions.
//
//     class DoorKeyListener final : public KeyListener<DoorActionSet> {
//         void UpdateActions(DoorActionSet& actions) override {
//             KeyListener::UpdateActions(actions);
//             if (TakeRelease(actions.open))
//                 Open();
//         }
//     };
template<class T> class KeyListener : public KeyListenerBase {
public:
    std::shared_ptr<T> actionSet; // null while it doesn't listen
    Event<T&> onUpdateActions;

protected:
    // Each frame while it listens.
    virtual void UpdateActions(T& actions) { onUpdateActions.Raise(actions); }

private:
    std::vector<PlayerAction*> CreateActionSet() final {
        actionSet = std::make_shared<T>();
        const auto& actions = actionSet->All();
        return {actions.begin(), actions.end()};
    }
    void DestroyActionSet() final { actionSet = nullptr; }
    void HearActionSet() final {
        // What it does may silence it.
        const std::shared_ptr<T> heard = actionSet;
        UpdateActions(*heard);
    }
};

} // namespace warren
