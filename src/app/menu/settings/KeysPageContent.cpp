/*
 * Builds a row for each action of KeyBindings and a last row that drops the player's choices. A
 * press on an action's row stores its name in `_awaited` and disables the other key listeners;
 * Update then polls the devices until a key is chosen or the wait is cancelled. The ways out all
 * lead to CaptureKeyFor with an empty name, which restores the listeners, so they are disabled by
 * this page only while `_awaited` has a name.
 */
#include "app/menu/settings/KeysPageContent.h"

#include "engine/input/KeyName.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/levels/KeyBindings.h"

#include <algorithm>
#include <cassert>
#include <iterator>

namespace warren {

namespace {

struct ActionLook {
    std::string_view name;
    const char* term;
    const char* icon;
};

// The order here has no effect: OnCreate finds entries by name, and the rows follow the order of
// KeyBindings::Actions().
constexpr ActionLook Looks[] = {
    {"Move Up", "Keys/UP", "ui/icons/up"},
    {"Move Right", "Keys/RIGHT", "ui/icons/next"},
    {"Move Down", "Keys/DOWN", "ui/icons/down"},
    {"Move Left", "Keys/LEFT", "ui/icons/back"},
    {"Display Container Items", "Keys/LOOK_AROUND", "ui/icons/eye"},
    {"Restart", "Keys/RESTART", "ui/icons/restart"},
    {"Enter Realm", "BACK", "ui/icons/home"},
    {"Skip", "SKIP", "ui/icons/skip"},
    {"Use Hint", "Modal/USE_HINT", "ui/icons/hint"},
    {"Use Slow Time", "Modal/USE_SLOW_TIME", "ui/icons/slow_time"},
    {"Copy Link", "Modal/COPY_LEVEL_LINK", "ui/icons/link"},
    {"Toggle Info", "Keys/BUILDER", "ui/icons/profile"},
    {"Display Quests", "Modal/QUESTS", "ui/icons/quests"},
};

} // namespace

void KeysPageContent::OnCreate() {
    SettingsPage::OnCreate();
    for (const std::string_view name : KeyBindings::Actions()) {
        const ActionLook* look = std::ranges::find(Looks, name, &ActionLook::name);
        // Each name from KeyBindings::Actions() needs an entry in Looks, because the next line
        // reads the entry that was found.
        assert(look != std::end(Looks));
        AddAction(name, look->term, look->icon);
    }
    rows.AddButton("Keys/USUAL", "ui/icons/undo", [this] {
        KeyBindings::Forget();
        ShowAnew();
    });
}

void KeysPageContent::AddAction(std::string_view name, const char* term, const char* icon) {
    // Setting `getValue` on the returned row is what makes it a row that shows a key. The lambdas
    // keep a string_view, so the characters of the name must outlive the row.
    rows.AddButton(term, icon, [this, name] { Await(name); }).getValue = [this, name] {
        return _awaited == name ? "?" : NameOfKey(KeyBindings::Of(name), MediaOf(*this).terms);
    };
}

void KeysPageContent::Await(std::string_view action) {
    CaptureKeyFor(action);
    ShowAnew();
}

// Waits for the new key of the action. Other listeners get no keys until the player has pressed one or cancelled.
void KeysPageContent::CaptureKeyFor(std::string_view action) {
    _awaited = action;
    KeyListenerManager& keys = AppOf(*this).GetInterface().Keys();
    if (action.empty())
        keys.RestoreCurrentlyActiveKeyListenerLayer();
    else
        keys.DisableAllListeners();
}

void KeysPageContent::OnDisable() {
    // Leaving the page during a wait cancels it, or the other listeners would stay disabled.
    // Without a wait there is nothing to restore.
    if (!_awaited.empty())
        CaptureKeyFor({});
}

void KeysPageContent::Update() {
    const InputDevices& devices = AppOf(*this).GetProgram().Devices();
    const auto& keys = devices.Keys();
    // Stops as soon as a key ends the wait, so a second key pressed at the same time isn't
    // handled.
    for (size_t i = 0; i < KeyCount && !_awaited.empty(); ++i) {
        if (keys.WasPressed(static_cast<Key>(i)))
            OnKeyPressed(static_cast<Key>(i));
    }
    const Controller* controller = devices.ActiveController();
    // Skipped if there is no active controller, or if a key has just ended the wait above.
    for (size_t i = 0; i < ControllerControlCount && controller && !_awaited.empty(); ++i) {
        if (controller->buttons.WasPressed(static_cast<ControllerControl>(i)))
            Await({});
    }
}

void KeysPageContent::OnKeyPressed(Key key) {
    if (key == Key::Escape)
        return Await({});
    // A refused key leaves `_awaited` set, so the player can press another one without choosing
    // the row again.
    if (!KeyBindings::MayBeChosen(key))
        return Toast::DisplayError("Keys/TAKEN");
    // Has to come before Await({}), which empties `_awaited`.
    KeyBindings::Choose(_awaited, key);
    Await({});
}

} // namespace warren
