#include "app/menu/settings/KeysPageContent.h"

#include "engine/input/KeyName.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/levels/ChosenKeys.h"

namespace warren {

void KeysPageContent::OnCreate() {
    SettingsPage::OnCreate();
    AddAction("Move Up", "Keys/UP", "ui/icons/up");
    AddAction("Move Down", "Keys/DOWN", "ui/icons/down");
    AddAction("Move Left", "Keys/LEFT", "ui/icons/back");
    AddAction("Move Right", "Keys/RIGHT", "ui/icons/next");
    AddAction("Display Container Items", "Keys/LOOK_AROUND", "ui/icons/eye");
    AddAction("Restart", "Keys/RESTART", "ui/icons/restart");
    AddAction("Use Hint", "Modal/USE_HINT", "ui/icons/hint");
    AddAction("Use Slow Time", "Modal/USE_SLOW_TIME", "ui/icons/slow_time");
    AddAction("Skip", "SKIP", "ui/icons/skip");
    rows.AddButton("Keys/USUAL", "ui/icons/undo", [this] {
        ChosenKeys::Forget();
        ShowAnew();
    });
}

void KeysPageContent::AddAction(const char* name, const char* term, const char* icon) {
    rows.AddButton(term, icon, [this, name] { Await(name); }).getValue = [this, name] {
        return _awaited == name ? "?" : NameOfKey(ChosenKeys::Of(name), MediaOf(*this).terms);
    };
}

void KeysPageContent::Await(const std::string& action) {
    HearKeysFor(action);
    ShowAnew();
}

// Nobody else hears them meanwhile.
void KeysPageContent::HearKeysFor(const std::string& action) {
    _awaited = action;
    KeyListenerManager& keys = AppOf(*this).GetInterface().Keys();
    if (action.empty())
        keys.RestoreCurrentlyActiveKeyListenerLayer();
    else
        keys.DisableAllListeners();
}

void KeysPageContent::OnDisable() {
    if (!_awaited.empty())
        HearKeysFor({});
}

void KeysPageContent::Update() {
    const InputDevices& devices = AppOf(*this).GetProgram().Devices();
    const auto& keys = devices.Keys();
    for (size_t i = 0; i < KeyCount && !_awaited.empty(); ++i) {
        if (keys.WasPressed(static_cast<Key>(i)))
            OnKeyPressed(static_cast<Key>(i));
    }
    const Controller* controller = devices.ActiveController();
    for (size_t i = 0; i < ControllerControlCount && controller && !_awaited.empty(); ++i) {
        if (controller->buttons.WasPressed(static_cast<ControllerControl>(i)))
            Await({});
    }
}

void KeysPageContent::OnKeyPressed(Key key) {
    if (key == Key::Escape)
        return Await({});
    if (!ChosenKeys::MayBeChosen(key))
        return Toast::DisplayError("Keys/TAKEN");
    ChosenKeys::Choose(_awaited, key);
    Await({});
}

} // namespace warren
