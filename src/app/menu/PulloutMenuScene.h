#pragma once

#include "core/PlayerActionExtensions.h"
#include "engine/Component.h"
#include "ui/keys/KeyListener.h"
#include "ui/pullout/PulloutMenu.h"

#include <array>
#include <functional>

namespace warren {

class DisplayPanel;
class PCQuitNavBar;

struct PulloutMenuSceneNavBarActionSet {
    PlayerAction displayPulloutMenu{"Display Pullout Menu", {Key::Escape}};

    PulloutMenuSceneNavBarActionSet() { PlayerActionExtensions::AddControllerStartBinding(displayPulloutMenu); }
    std::array<PlayerAction*, 1> All() { return {&displayPulloutMenu}; }
};

// Gives a scene the menu: behind a button in the corner, Escape and the controller's Start. While it is open the keys
// belong to it.
class PulloutMenuScene final : public KeyListener<PulloutMenuSceneNavBarActionSet> {
public:
    Event<> onPulloutWillDisplay;
    Event<> onPulloutDismissed; // it is gone

    PulloutMenu& Menu() const { return *_menu; }
    bool IsPulloutMenuDisplayed() const;

    // With that page when one is given, otherwise with the last one.
    void DisplayPulloutMenu(const PulloutPageData* page = nullptr);
    void DismissPulloutMenu();

    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(PulloutMenuSceneNavBarActionSet& actions) override;
    void OnPulloutMenuDismissed();

    PulloutMenu* _menu = nullptr;
    DisplayPanel* _panel = nullptr;
    PCQuitNavBar* _quitBar = nullptr;
    SceneObject* _frame = nullptr; // all of the menu, and what dims the scene
    Ref<SceneObject> _canvas;
    Component* _menuButton = nullptr;
};

} // namespace warren
