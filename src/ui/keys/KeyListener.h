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

// Base class of all listeners with a set of actions. The KeyListenerManager updates them once per frame, beginning with
// the one that was enabled last, because that lies on top.
class KeyListenerBase : public Component, public IKeyListener {
public:
    void OnEnable() override;
    void OnDisable() override;

    // Has no effect on a disabled listener, which checks the active layer itself when it is enabled.
    void SetKeyListeningEnabled(bool isEnabled) override;
    bool IsListening() const { return !_actions.empty(); }

protected:
    // Whether the action was pressed or released in this frame. If so, this also consumes the press, and listeners
    // further below don't get it. So check all other conditions first.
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

// Listens with its own set of actions: any class whose `All()` returns pointers to its PlayerActions.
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
    std::shared_ptr<T> actionSet; // null while this component isn't listening
    Event<T&> onUpdateActions;

protected:
    // Called each frame while it is listening.
    virtual void UpdateActions(T& actions) { onUpdateActions.Raise(actions); }

private:
    std::vector<PlayerAction*> CreateActionSet() final {
        actionSet = std::make_shared<T>();
        const auto& actions = actionSet->All();
        return {actions.begin(), actions.end()};
    }
    void DestroyActionSet() final { actionSet = nullptr; }
    void HearActionSet() final {
        // Keeps the action set alive: UpdateActions() may disable this listener, which resets `actionSet`.
        const std::shared_ptr<T> heard = actionSet;
        UpdateActions(*heard);
    }
};

} // namespace warren
