/*
 * Builds the menu on a canvas of its own and slides it in and out over the scene. OnCreate makes
 * the parts once and connects the button, backdrop and quit bar, so opening and closing only
 * switch the frame on and off. DisplayPulloutMenu activates the frame and hands the keys to the
 * menu before the slide starts. DismissPulloutMenu starts the slide back, and
 * OnPulloutMenuDismissed undoes the rest when that has ended.
 */
#include "app/menu/PulloutMenuScene.h"

#include "app/App.h"
#include "app/menu/MenuPages.h"
#include "core/BehaviourExtensions.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/DisplayPanel.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/PCQuitNavBar.h"
#include "ui/panels/TouchCatcher.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

namespace {

// In seconds, and shared by the panel and the quit bar in both directions so that they move
// together.
constexpr RealSeconds SlideDuration = 0.29f;
constexpr int MenuModalLayer = KeyListenerLayer::Modal + 1;

} // namespace

void PulloutMenuScene::OnCreate() {
    App& app = *App::Instance();
    keyListenerLayer = KeyListenerLayer::Base;
    Canvas& canvas = app.GetInterface().OpenCanvas();
    _canvas = &canvas.Owner();
    auto& button = *canvas.Make("menu_button").GetComponent<Button>();
    button.onClick.AddForever([this] { DisplayPulloutMenu(); });
    _menuButton = &button;

    _frame = &canvas.Make("pullout_menu");
    const Element& frame = *_frame->GetComponent<Element>();
    _menu = &Child<PulloutMenu>(frame, "menu");
    _panel = &Child<DisplayPanel>(frame, "panel");
    _quitBar = &Child<PCQuitNavBar>(frame, "quit_bar");
    Child<TouchCatcher>(frame, "backdrop").onTouch.AddForever([this] { DismissPulloutMenu(); });
    auto& modals = *canvas.Make("modal_displayer").GetComponent<ModalDisplayer>();
    modals.overrideKeyListenerLayer = MenuModalLayer;
    canvas.Make("selection_pointer");

    _menu->modalDisplayer = &modals;
    _menu->initialPageData = MenuPages::First(_menu->NavBar());
    _menu->makePageContent = MenuPages::Make;
    _menu->onTouchDismiss.AddForever([this] { DismissPulloutMenu(); });
    _quitBar->shouldDisplayLogout = [] { return false; }; // a guest would never find back to what he has
    _quitBar->onQuitPressed.AddForever([&app] { app.GetProgram().Leave(); });
    // Escape opens the menu here, so it must not leave the program as well. OnDestroy sets this
    // back for the scenes that follow.
    app.GetProgram().isLeftByEscape = false;
}

void PulloutMenuScene::OnDestroy() {
    App::Instance()->GetProgram().isLeftByEscape = true;
    // Destroying the canvas removes the button, the menu and its dialogs together. The reference
    // is tested because the canvas may already be gone.
    if (_canvas)
        GetScene().Destroy(*_canvas);
}

void PulloutMenuScene::OnActionSetCreated() {
    // The button is null until OnCreate has made it, and a call before that binds nothing.
    if (KeyBadge* badge = _menuButton ? KeyBadge::Of(*_menuButton) : nullptr)
        badge->BindToPlayerAction(actionSet->displayPulloutMenu);
}

void PulloutMenuScene::UpdateActions(PulloutMenuSceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // Opens when the key is released, not when it goes down.
    if (TakeRelease(actions.displayPulloutMenu))
        DisplayPulloutMenu();
}

// The frame stays active while the menu slides out, so the panel is asked too. A second dismissal
// during the slide is therefore ignored.
bool PulloutMenuScene::IsPulloutMenuDisplayed() const {
    return _frame->IsActive() && _panel->IsDisplayedOrDisplaying();
}

void PulloutMenuScene::DisplayPulloutMenu(const PulloutPageData* page) {
    // With the menu already open only the page changes, so the key layer is not activated twice
    // and no event or sound is repeated.
    if (IsPulloutMenuDisplayed()) {
        _menu->LoadPageData(page);
        return;
    }
    // Set before the frame becomes active. Null clears the page given at an earlier opening.
    _menu->overrideInitialPageData = page;
    onPulloutWillDisplay.Raise();
    _frame->SetActive(true);
    App::Instance()->GetInterface().Keys().SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    MediaOf(*_menu).playSound("ui_open");
    _panel->Display({.slide = SlideDuration});
    _quitBar->Panel().Display({.slide = SlideDuration});
    // Once the page's rows are there.
    BehaviourExtensions::OnUpdate(*this, [this] {
        // Checked again because the menu may have been dismissed before this update.
        if (PulloutPageContent* content = IsPulloutMenuDisplayed() ? _menu->Page().PageContent() : nullptr)
            content->SelectDefaultSelectable();
    });
}

void PulloutMenuScene::DismissPulloutMenu() {
    if (!IsPulloutMenuDisplayed())
        return;
    MediaOf(*_menu).playSound("ui_release");
    _quitBar->Panel().Dismiss({.slide = SlideDuration});
    _panel->Dismiss({.slide = SlideDuration, .completion = [this] { OnPulloutMenuDismissed(); }});
}

// Listeners are told last, when the frame is off and the keys are back with the scene, so they can
// open something else.
void PulloutMenuScene::OnPulloutMenuDismissed() {
    _frame->SetActive(false);
    App::Instance()->GetInterface().Keys().RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    onPulloutDismissed.Raise();
}

} // namespace warren
