#pragma once

#include "ui/keys/KeyListener.h"

#include <array>
#include <string>

namespace warren {

class App;
class Button;

struct AdminLevelBarActionSet {
    PlayerAction managers{"Managers", {Key::G}}; // not M, which leaves a level that is being watched
    PlayerAction holdForNext{"Hold for Next Level", {ControllerControl::RightTrigger}};
    PlayerAction next{"Next Level", {ControllerControl::RightBumper}};
    PlayerAction holdForPrevious{"Hold for Previous Level", {ControllerControl::LeftTrigger}};
    PlayerAction previous{"Previous Level", {ControllerControl::LeftBumper}};
    std::array<PlayerAction*, 5> All() { return {&managers, &holdForNext, &next, &holdForPrevious, &previous}; }
};

// Buttons for administrators, in lobbies and beside a level that they build, try or watch. They open the managers, and
// the next or previous level of the pack.
class AdminLevelBar final : public KeyListener<AdminLevelBarActionSet> {
public:
    // Shows the bar in all later scenes.
    static void AddTo(App& app);

    void OnCreate() override;
    void OnDestroy() override { _screenChanged.End(); }

private:
    void Arrange() const;
    void OnActionSetCreated() override;
    void UpdateActions(AdminLevelBarActionSet& actions) override;
    bool IsTried() const; // false while the level is being built
    void Step(bool isForward);
    Routine Open(std::string levelId);

    Button* _managers = nullptr;
    Button* _previous = nullptr;
    Button* _next = nullptr;
    Subscription _screenChanged;
};

} // namespace warren
