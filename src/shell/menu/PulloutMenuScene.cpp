/*
 * Builds the scene's canvas and drives its sliding menu. Creation connects the button, the
 * backdrop and the quit bar to the opening and closing methods, which change the panel, the key
 * listener layer and the touch blockers together. The menu's frame stays active until the slide
 * out has completed, whereas the panel stops counting as displayed as soon as it begins. Together
 * these two states tell a closed menu, an open one and one that is still sliding out apart.
 */
#include "shell/menu/PulloutMenuScene.h"

#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "core/Ancestors.h"
#include "core/BehaviourExtensions.h"
#include "core/Device.h"
#include "core/PlayerActionExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Interface.h"
#include "shell/Program.h"
#include "shell/menu/PageClasses.h"
#include "shell/menu/ZBPageData.h"
#include "shell/modals/ModalEvents.h"
#include "shell/session/AccountWatch.h"
#include "ui/Child.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/NotificationBadge.h"
#include "ui/panels/NotificationPanel.h"
#include "ui/panels/TouchCatcher.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

namespace {

// Used for the menu's panel and for the quit bar in both directions, so that they move in step.
constexpr RealSeconds SlideDuration = 0.29f;
constexpr float FrameBelowView = 32;

} // namespace

PulloutMenuSceneNavBarActionSet::PulloutMenuSceneNavBarActionSet() {
    PlayerActionExtensions::AddControllerStartBinding(displayPulloutMenu);
}

// The order matters: CreateMenu() needs the canvas, and ShowNotificationBadges() needs both the
// menu button and the menu.
void PulloutMenuScene::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    _canvas = &AppOf(*this).GetInterface().OpenCanvas();
    _canvas->Make("toast");
    _menuButton = _canvas->Make("menu_button").GetComponent<Button>();
    _menuButton->onClick.AddForever([this] { DisplayPulloutMenu(); });
    CreateMenu();
    _modalDisplayer = _canvas->Make("modal_displayer").GetComponent<ModalDisplayer>();
    ModalEvents::Record(*_modalDisplayer);
    _canvas->Make("selection_pointer");
    // CreateMenu() runs before the displayer is made, so the menu can get it only here.
    _menu->modalDisplayer = _modalDisplayer;
    // The event's argument is ignored, because ShowNotificationBadges() reads the complete state
    // from the manager again.
    _badgesUpdated = ListenWhileAlive(*this, AppOf(*this).Client<RemoteNotificationsManager>().onBadgesUpdated,
                                      [this](bool) { ShowNotificationBadges(); });
    // The event reports only later updates, so the state at the start has to be shown explicitly.
    ShowNotificationBadges();
}

void PulloutMenuScene::CreateMenu() {
    App& app = AppOf(*this);
    _menuFrame = &_canvas->Make("pullout_menu");
    const Element& frame = *_menuFrame->GetComponent<Element>();
    _panel = &Child<DisplayPanel>(frame, "panel");
    _menu = &Child<PulloutMenu>(frame, "menu");
    _menu->makePageContent = [&app](const PulloutPageData& page, SceneObject& area) -> PulloutPageContent& {
        return app.Pages().Make(page.name, page.pageContentTemplate, area);
    };
    // Lets the menu swap a page that requires a login for the login or account page while nobody
    // is logged in.
    _menu->replacementPageData = ZBPageData::ReplacementFor;
    // Runs for each page content that has loaded, not just when the menu opens, so changing pages
    // also records a view and checks the account. Ask() does nothing for guests or while a check
    // is running.
    _menu->onPageContentLoaded.AddForever([this, &app](PulloutPageContent& content) {
        UserAppSession::AddViewEvent(_menu->CurrentPageData()->viewEvent);
        content.SelectDefaultSelectable();
        app.Client<AccountWatch>().Ask();
    });
    _menu->initialPageData = ZBPageData::ZBPProfilePageData();
    _menu->onTouchDismiss.AddForever([this] { DismissPulloutMenu(); });
    Child<TouchCatcher>(frame, "backdrop").onTouch.AddForever([this] { DismissPulloutMenu(); });
    _panel->backdrop = &Child<Element>(frame, "backdrop");
    _arriving = &Child<Element>(frame, "arriving").Owner();

    _quitBar = &Child<PCQuitNavBar>(frame, "quit_bar");
    _menu->companion = &_quitBar->Owner();
    _quitBar->shouldDisplayLogout = User::IsConfirmedUser; // hidden from guests, who couldn't log in again
    _quitBar->onLogoutPressed.AddForever([this] { (void)AppOf(*this).Logout(); });
    _quitBar->onQuitPressed.AddForever([&app] { app.GetProgram().Close(); });
    if (Device::IsMobile()) // phones have no quit bar below the menu, so the pages extend to the edge
        _menu->GetComponent<Element>()->EditPlace().padding.bottom = FrameBelowView;
}

void PulloutMenuScene::ShowNotificationBadges() const {
    const RemoteNotificationsManager& notifications = AppOf(*this).Client<RemoteNotificationsManager>();
    // The menu button has a badge if there is any notification badge at all, while the two pages
    // below have badges for their own kinds of news.
    _menuButton->GetComponent<NotificationBadge>()->SetBadgeEnabled(!notifications.NotificationBadges().empty());
    const PulloutNavBar& pages = _menu->NavBar();
    // Both pages must exist, because the pointers from ZBPageData are dereferenced to find their
    // positions in the bar.
    pages.SetNotificationBadgeEnabled(pages.PageIndex(*ZBPageData::NotificationsPageData()),
                                      notifications.ShouldEnableNotificationsPageBadge());
    pages.SetNotificationBadgeEnabled(pages.PageIndex(*ZBPageData::ItemsPageData()),
                                      notifications.ShouldEnableNotificationBadge(NotificationType::NewItems));
}

// Shows the key badge of the menu button, and highlights it if there is news.
void PulloutMenuScene::OnActionSetCreated() {
    // Without a button, or without a key badge on it, there is nothing to bind. Returning here
    // also keeps ShowNotificationBadges() from using a button that hasn't been made.
    KeyBadge* badge = _menuButton ? KeyBadge::Of(*_menuButton) : nullptr;
    if (!badge)
        return;
    badge->BindToPlayerAction(actionSet->displayPulloutMenu);
    ShowNotificationBadges();
}

void PulloutMenuScene::UpdateActions(PulloutMenuSceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // Goes through the virtual EscPressed(), so a derived scene can react to the key in another
    // way than by opening the menu.
    if (TakeRelease(actions.displayPulloutMenu))
        EscPressed();
}

// Hides a toast that would cover the menu's page. Keeps a toast that is still sliding in, because the player hasn't
// read it yet.
void PulloutMenuScene::DismissReadToast() const {
    NotificationPanel* toast = NotificationPanel::FindMainPanel(GetScene());
    if (toast && toast->GetDisplayState() == DisplayPanel::DisplayState::Shown)
        toast->Dismiss();
}

// Distinguishes three states. If the menu is open, only the page changes. If it is sliding out, it
// snaps back and slides in again. If it is closed, its frame is activated first. The last two
// share the steps after the branch, and DismissPulloutMenu() has to undo these.
void PulloutMenuScene::DisplayPulloutMenu(const PulloutPageData* page) {
    if (IsPulloutMenuDisplayed()) {
        _menu->LoadPageData(page);
        return;
    }
    UserAppSession::AddViewEvent("PULLOUT_DISPLAY");
    DismissReadToast();
    OnPulloutMenuWillDisplay();
    if (_menuFrame->IsActive()) { // the menu is still sliding out
        _menu->SnapBack();
        _menu->LoadPageData(page);
    } else {
        // Set before the frame is activated, so that the menu already knows the page when it
        // starts.
        _menu->overrideInitialPageData = page;
        _menuFrame->SetActive(true);
        AppOf(*this).Client<AccountWatch>().Ask();
    }
    AppOf(*this).GetInterface().Keys().SetActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    _panel->backdrop->isTouchable = true;
    MediaOf(*_menu).playSound("ui_open");
    // Stays active for the 0.29 seconds of the slide, until the completion below turns it off.
    _arriving->SetActive(true);
    _panel->Display({.slide = SlideDuration, .completion = [this] {
                         _arriving->SetActive(false);
                         MediaOf(*_menu).playImpact(Impact::Light);
                     }});
    if (Device::IsDesktop() && !KeyBadge::HideKeyBadges)
        _quitBar->Panel().Display({.slide = SlideDuration});
    // Selects a control after the page has created its rows.
    BehaviourExtensions::OnUpdate(*this, [this] {
        // This runs later than the call that opened the menu, so the page may have no content, or
        // the menu may have been dismissed in the meantime.
        PulloutPageContent* content = _menu->Page().PageContent();
        if (content && IsPulloutMenuDisplayed())
            content->SelectDefaultSelectable();
    });
}

// A scene without a PulloutMenuScene doesn't stay; otherwise the virtual method of the derived
// scene decides.
bool PulloutMenuScene::StaysAfterLogin(const Scene& scene) {
    const auto* menuScene = scene.Find<PulloutMenuScene>();
    return menuScene && menuScene->StaysAfterLogin();
}

// Closes the menu. The scene gets the keys immediately, while the menu still slides out.
void PulloutMenuScene::DismissPulloutMenu() {
    // Several controls can dismiss the menu. This check makes a second call during the slide out
    // harmless, so the key layer is restored and the event raised once per opening.
    if (!IsPulloutMenuDisplayed())
        return;
    UserAppSession::AddViewEvent("PULLOUT_DISMISS");
    MediaOf(*_menu).playSound("ui_release");
    _quitBar->Panel().Dismiss({.slide = SlideDuration});
    // The frame is deactivated only at the end of the slide. Until then, DisplayPulloutMenu() can
    // tell from it that the menu is still on its way out.
    _panel->Dismiss({.slide = SlideDuration, .completion = [this] { _menuFrame->SetActive(false); }});
    _panel->backdrop->isTouchable = false;
    // Needed if the menu is dismissed before it has fully arrived, when the completion of
    // Display() hasn't turned this off yet.
    _arriving->SetActive(false);
    // A selection inside the menu would remain on a control that is about to become inactive, so
    // it is cleared. A selection elsewhere on the canvas is kept.
    if (Ancestors::Contain(_canvas->Selected(), *_menuFrame))
        LoggingSelector::SelectAnywhere(*_canvas, nullptr, "PulloutMenuScene.DismissPulloutMenu");
    // Restored before the hook and the event below, so that their listeners run when the scene has
    // the keys again.
    AppOf(*this).GetInterface().Keys().RestoreLastActiveKeyListenerLayer(KeyListenerLayer::PulloutMenu);
    OnPulloutMenuDismissed();
    onPulloutDismissed.Raise();
}

} // namespace warren
