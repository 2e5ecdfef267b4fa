/*
 * Keeps chosen keys by action name in the device's settings and lays them over the defaults with
 * which the action sets are constructed. Of() and Choose() work on fresh sets with the stored keys
 * applied, and take the primary keyboard binding as an action's key. An action that is already in
 * use changes only when ApplyTo() is called on it.
 */
#include "shell/levels/KeyBindings.h"

#include "backend/records/UserDevice.h"
#include "core/PlayerActionExtensions.h"
#include "play/GameplayActionSet.h"
#include "shell/levels/GameplaySceneNavBarActionSet.h"

#include <algorithm>
#include <array>
#include <vector>

namespace warren::KeyBindings {

namespace {

// Key::None is included so that Actions() leaves out an action without a keyboard key.
constexpr std::array FixedKeys = {Key::None, Key::Return, Key::KeypadEnter, Key::Escape, Key::Tab,
                                  Key::Up,   Key::Down,   Key::Left,        Key::Right};

// Creates the settings if there are none, so even a lookup can add empty ones to the device's
// record.
OrderedMap<int32_t>& Keys() {
    std::optional<UserDeviceSettings>& settings = UserDevice::Current().settings;
    return (settings ? *settings : settings.emplace()).keys;
}

Key KeyOf(const PlayerAction& action) {
    return PlayerActionExtensions::GetPrimaryKeyboardBinding(action).value_or(Key::None);
}

// The actions with their current keys.
template<class ActionSet> std::vector<PlayerAction> ActionsOf() {
    ActionSet set;
    std::vector<PlayerAction> actions;
    for (PlayerAction* action : set.All()) {
        ApplyTo(*action);
        actions.push_back(*action);
    }
    return actions;
}

bool HasOtherKey(const PlayerAction& action, Key key) {
    return std::ranges::any_of(action.bindings, [key](const Binding& binding) {
        return std::holds_alternative<Key>(binding) && binding != Binding(key);
    });
}

} // namespace

// Looks at the default keys, so the list doesn't depend on what the player has chosen.
std::vector<std::string_view> Actions() {
    std::vector<std::string_view> names;
    const auto add = [&names](const PlayerAction* action) {
        if (MayBeChosen(KeyOf(*action)))
            names.push_back(action->name);
    };
    std::ranges::for_each(GameplayActionSet().All(), add);
    std::ranges::for_each(GameplaySceneNavBarActionSet().All(), add);
    return names;
}

Key Of(std::string_view actionName) {
    std::vector<PlayerAction> actions = ActionsOf<GameplayActionSet>();
    const std::vector<PlayerAction> buttons = ActionsOf<GameplaySceneNavBarActionSet>();
    actions.insert(actions.end(), buttons.begin(), buttons.end());
    // The name must belong to one of the two sets, because the result of the search is
    // dereferenced directly.
    return KeyOf(*std::ranges::find(actions, actionName, &PlayerAction::name));
}

// Whether the player may choose this key for an action. The function keys are reserved for the window.
bool MayBeChosen(Key key) {
    constexpr int F1 = 58;
    constexpr int F12 = 69;
    const int number = static_cast<int>(key);
    return std::ranges::find(FixedKeys, key) == FixedKeys.end() && (number < F1 || number > F12);
}

void Choose(std::string_view actionName, Key key) {
    const Key before = Of(actionName);
    const auto exchange = [&](const PlayerAction& action) {
        if (KeyOf(action) == key)
            Keys()[action.name] = static_cast<int32_t>(before);
    };
    // Taken before the first exchange stores anything, so that the buttons are judged by the keys
    // they had before this choice.
    const std::vector<PlayerAction> buttons = ActionsOf<GameplaySceneNavBarActionSet>();
    std::ranges::for_each(ActionsOf<GameplayActionSet>(), exchange);
    for (const PlayerAction& button : buttons) {
        // If N is chosen for a move, Skip still has J: its own entry is removed, and ApplyTo()
        // later strips N. Restart has only R, so whoever takes R hands it the previous key.
        if (!HasOtherKey(button, key))
            exchange(button);
        else if (KeyOf(button) == key)
            Keys().Remove(button.name);
    }
    // Must come last, since the loop may have removed this action's own entry.
    Keys()[actionName] = static_cast<int32_t>(key);
    UserDevice::Save();
}

void Forget() {
    Keys().Clear();
    UserDevice::Save();
}

void ApplyTo(PlayerAction& action) {
    const int32_t* own = Keys().Find(action.name);
    if (own)
        std::erase(action.bindings, Binding(KeyOf(action)));
    // This also erases the action's own chosen key if it was its second one; the insertion below
    // then adds it once, in front. With P chosen, Skip's N and J become P and J, or just P if
    // another action has taken J. Controller bindings stay.
    std::erase_if(action.bindings, [&](const Binding& binding) {
        const Key* key = std::get_if<Key>(&binding);
        return key && std::ranges::any_of(
                          Keys(), [key](const auto& chosen) { return chosen.second == static_cast<int32_t>(*key); });
    });
    if (own)
        action.bindings.insert(action.bindings.begin(), static_cast<Key>(*own));
}

void ApplyTo(GameplayActionSet& actions) {
    GameplayActionSet usual;
    for (size_t i = 0; i < actions.All().size(); ++i) {
        actions.All()[i]->bindings = usual.All()[i]->bindings;
        ApplyTo(*actions.All()[i]);
    }
}

} // namespace warren::KeyBindings
