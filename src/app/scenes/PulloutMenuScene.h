#pragma once

#include "ui/keys/KeyListener.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/PCQuitNavBar.h"

#include <array>

namespace warren {

struct PulloutMenuSceneNavBarActionSet {
    PlayerAction displayPulloutMenu{"Display Pullout Menu", {Key::Escape}};
    std::array<PlayerAction*, 1> All() { return {&displayPulloutMenu}; }

    PulloutMenuSceneNavBarActionSet();
};

// What every scene has in which one plays or builds: a canvas with messages and modals, and a menu that slides in over
// it. So far the menu is the bar from which the player leaves.
class PulloutMenuScene : public KeyListener<PulloutMenuSceneNavBarActionSet> {
public:
    enum class DisplayState { Hidden, Shown };

    Event<> onPulloutDismissed;

    Canvas& GetCanvas() const { return *_canvas; }
    ModalDisplayer& Modals() const { return *_modalDisplayer; }

    void DisplayPulloutMenu();
    void DismissPulloutMenu();
    DisplayState PulloutMenuDisplayState() const { return _displayState; }

    // Whoever overrides these calls them first.
    void OnCreate() override;

protected:
    virtual void OnPulloutMenuWillDisplay() {}
    virtual void OnPulloutMenuDismissed() {}

private:
    void UpdateActions(PulloutMenuSceneNavBarActionSet& actions) override;

    DisplayState _displayState = DisplayState::Hidden;
    Ref<Canvas> _canvas;
    Ref<ModalDisplayer> _modalDisplayer;
    Ref<PCQuitNavBar> _quitBar;
};

} // namespace warren
