/*
 * Builds the scene's canvas and switches its menu between hidden and shown. UpdateActions turns
 * one key release into a call of DisplayPulloutMenu or DismissPulloutMenu, depending on
 * _displayState. Both move the quit bar and the active key layer together, and tell the derived
 * scene through its hooks. OnCreate has to run first, because it fills _quitBar.
 */
#include "app/scenes/PulloutMenuScene.h"

#include "app/App.h"
#include "backend/records/UserAppSession.h"
#include "core/PlayerActionExtensions.h"
#include "ui/keys/KeyListenerLayer.h"

namespace warren {

PulloutMenuSceneNavBarActionSet::PulloutMenuSceneNavBarActionSet() {
    PlayerActionExtensions::AddControllerStartBinding(displayPulloutMenu);
}

void PulloutMenuScene::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    App& app = *App::Instance();
    _canvas = &app.GetInterface().OpenCanvas();
    _canvas->Make("toast");
    _quitBar = _canvas->Make("quit_bar").GetComponent<PCQuitNavBar>();
    _modalDisplayer = _canvas->Make("modal_displayer").GetComponent<ModalDisplayer>();
    _canvas->Make("selection_pointer");

    _quitBar->shouldDisplayLogout = [] { return User::IsConfirmedUser(); };
    _quitBar->onLogoutPressed.AddForever([&app] { (void)app.GetServer().userManager.Logout(); });
    _quitBar->onQuitPressed.AddForever([&app] { app.GetProgram().Leave(); });
}

void PulloutMenuScene::UpdateActions(PulloutMenuSceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (!TakeRelease(actions.displayPulloutMenu))
        return;
    if (_displayState == DisplayState::Hidden)
        DisplayPulloutMenu();
    else
        DismissPulloutMenu();
}

void PulloutMenuScene::DisplayPulloutMenu() {
    // A repeated call ends here, so the view event is logged once and the key layer isn't
    // activated twice.
    if (_displayState == DisplayState::Shown)
        return;
    _displayState = DisplayState::Shown;
    UserAppSession::AddViewEvent("PULLOUT_DISPLAY");
    OnPulloutMenuWillDisplay();
    _quitBar->Panel().Display();
    // The scene's own layer changes along with the active one, so the two match while the menu is
    // open.
    keyListenerLayer = KeyListenerLayer::PulloutMenu;
    App::Instance()->GetInterface().Keys().SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
}

void PulloutMenuScene::DismissPulloutMenu() {
    if (_displayState == DisplayState::Hidden)
        return;
    _displayState = DisplayState::Hidden;
    UserAppSession::AddViewEvent("PULLOUT_DISMISS");
    _quitBar->Panel().Dismiss();
    keyListenerLayer = KeyListenerLayer::Base;
    App::Instance()->GetInterface().Keys().RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    // Runs after the keys are given back, and before the listeners of onPulloutDismissed hear of
    // it.
    OnPulloutMenuDismissed();
    onPulloutDismissed.Raise();
}

} // namespace warren
