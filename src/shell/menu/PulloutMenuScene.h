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

// What every scene has in which one plays or builds: a canvas with messages and modals, and a menu that slides in over
// it, behind a button in the corner, Escape and the controller's Start. While it is open the keys belong to it.
class PulloutMenuScene : public KeyListener<PulloutMenuSceneNavBarActionSet> {
public:
    Event<> onPulloutDismissed; // it slides out, and has given the keys back

    Canvas& GetCanvas() const { return *_canvas; }
    ModalDisplayer& Modals() const { return *_modalDisplayer; }

    PulloutMenu& Menu() const { return *_menu; }

    // With that page; without one as it was left.
    void DisplayPulloutMenu(const PulloutPageData* page = nullptr);
    void DismissPulloutMenu();
    bool IsPulloutMenuDisplayed() const { return _panel->IsDisplayedOrDisplaying(); }

    // Whether there is a scene that stays as it is when somebody logs in or out. Any other gives way to where the new
    // player was last.
    static bool StaysAfterLogin(const Scene& scene);

    // Whoever overrides these calls them first.
    void OnCreate() override;

protected:
    Button& MenuButton() const { return *_menuButton; }

    // The key or the button for the menu was pressed.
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
    Ref<SceneObject> _menuFrame; // with what lies behind the menu
    Ref<DisplayPanel> _panel;
    Ref<SceneObject> _arriving; // hears a finger that still leads the rabbit, which would scroll the page
    Ref<PulloutMenu> _menu;
    Ref<PCQuitNavBar> _quitBar;
    Subscription _badgesUpdated;
};

} // namespace warren
