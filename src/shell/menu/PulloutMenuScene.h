#pragma once

#include "ui/Button.h"
#include "ui/keys/KeyListener.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/PCQuitNavBar.h"
#include "ui/pullout/PulloutMenu.h"

#include <array>

namespace warren {

struct PulloutMenuSceneNavBarActionSet {
    PlayerAction displayPulloutMenu{"Display Pullout Menu", {Key::Escape}};
    std::array<PlayerAction*, 1> All() { return {&displayPulloutMenu}; }

    PulloutMenuSceneNavBarActionSet();
};

// Base class of all scenes for playing and building. It has a canvas with toasts and modals, and a menu that slides in
// over it: opened with a button in the corner, Escape, or Start on a controller. While the menu is open, only it gets
// the keys.
class PulloutMenuScene : public KeyListener<PulloutMenuSceneNavBarActionSet> {
public:
    Event<> onPulloutDismissed; // raised when the menu begins to slide out, and the scene gets the keys again

    Canvas& GetCanvas() const { return *_canvas; }
    ModalDisplayer& Modals() const { return *_modalDisplayer; }

    PulloutMenu& Menu() const { return *_menu; }

    // Opens the menu with the given page; if that is null, with the page that was shown last.
    void DisplayPulloutMenu(const PulloutPageData* page = nullptr);
    void DismissPulloutMenu();
    bool IsPulloutMenuDisplayed() const { return _panel->IsDisplayedOrDisplaying(); }

    // Whether the current scene stays open when a player logs in or out. Other scenes are replaced by the one where the
    // new player was last.
    static bool StaysAfterLogin(const Scene& scene);

    // Overrides must call the base class first.
    void OnCreate() override;

protected:
    Button& MenuButton() const { return *_menuButton; }

    // Called when the player presses the key or the button for the menu.
    virtual void EscPressed() { DisplayPulloutMenu(); }
    virtual bool StaysAfterLogin() const { return false; }
    virtual void OnPulloutMenuWillDisplay() {}
    virtual void OnPulloutMenuDismissed() {}

private:
    void OnActionSetCreated() override;
    void UpdateActions(PulloutMenuSceneNavBarActionSet& actions) override;
    void CreateMenu();
    void ShowNotificationBadges() const;
    void DismissReadToast() const;

    Ref<Canvas> _canvas;
    Ref<ModalDisplayer> _modalDisplayer;
    Ref<Button> _menuButton;
    Ref<SceneObject> _menuFrame; // the menu with its backdrop and the quit bar
    Ref<DisplayPanel> _panel;
    Ref<SceneObject> _arriving; // catches touches while the menu slides in, or they would scroll the page
    Ref<PulloutMenu> _menu;
    Ref<PCQuitNavBar> _quitBar;
    Subscription _badgesUpdated;
};

} // namespace warren
