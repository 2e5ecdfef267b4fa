#pragma once

#include "ui/keys/KeyListener.h"
#include "ui/panels/DisplayPanel.h"

#include <array>
#include <functional>

namespace warren {

class Button;
class FormNavigation;
class TouchListener;

struct PCQuitActionSet {
    PlayerAction openQuitMenu{"Open Quit Menu", {Key::Q}};
    std::array<PlayerAction*, 1> All() { return {&openQuitMenu}; }

    PCQuitActionSet();
};

// The bar below the menu on desktops, with which the player logs out or quits the game. Uses the template "quit_bar".
class PCQuitNavBar final : public KeyListener<PCQuitActionSet> {
public:
    Event<> onLogoutPressed;
    Event<> onQuitPressed;
    std::function<bool()> shouldDisplayLogout; // if empty, the player can always log out

    DisplayPanel& Panel() const { return *_panel; }

    void OnCreate() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(PCQuitActionSet& actions) override;
    void OnQuitOptionsButtonPressed() const;
    void OnOptionsDisplayed();
    void OnOptionsDismissed();
    void OnScreenTouch(Vector2 pixel) const;

    DisplayPanel* _panel = nullptr;
    DisplayPanel* _options = nullptr;
    FormNavigation* _optionsForm = nullptr;
    Button* _optionsButton = nullptr;
    Button* _logoutButton = nullptr;
};

} // namespace warren
