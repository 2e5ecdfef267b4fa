#pragma once

#include "ui/keys/KeyListener.h"

#include <array>
#include <string>

namespace warren {

class App;
class Button;

struct AdminLevelBarActionSet {
    PlayerAction managers{"Managers", {Key::G}}; // M leads home from a level that is watched
    PlayerAction holdForNext{"Hold for Next Level", {ControllerControl::RightTrigger}};
    PlayerAction next{"Next Level", {ControllerControl::RightBumper}};
    PlayerAction holdForPrevious{"Hold for Previous Level", {ControllerControl::LeftTrigger}};
    PlayerAction previous{"Previous Level", {ControllerControl::LeftBumper}};
    std::array<PlayerAction*, 5> All() { return {&managers, &holdForNext, &next, &holdForPrevious, &previous}; }
};

// What administrators find in lobbies, and beside a level that they build, try or watch: the way to their screens, and
// on to the levels beside it in its pack.
class AdminLevelBar final : public KeyListener<AdminLevelBarActionSet> {
public:
    // For all scenes to come.
    static void AddTo(App& app);

    void OnCreate() override;
    void OnDestroy() override { _screenChanged.End(); }

private:
    void Arrange() const;
    void OnActionSetCreated() override;
    void UpdateActions(AdminLevelBarActionSet& actions) override;
    bool IsTried() const; // or built
    void Step(bool isForward);
    Routine Open(std::string levelId);

    Button* _managers = nullptr;
    Button* _previous = nullptr;
    Button* _next = nullptr;
    Subscription _screenChanged;
};

} // namespace warren
