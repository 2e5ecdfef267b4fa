#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

class Button;

struct ValidationSceneNavBarActionSet {
    PlayerAction build{"Build", {Key::B, ControllerControl::Action3}};
    PlayerAction rename{"Rename", {Key::N, ControllerControl::RightTrigger}};
    std::array<PlayerAction*, 2> All() { return {&build, &rename}; }
};

// Buttons and keys to go back to the builder, and to rename the level.
class ValidationSceneNavBarKeyListener final : public KeyListener<ValidationSceneNavBarActionSet> {
public:
    Button* buildButton = nullptr;
    Button* renameButton = nullptr; // not a child of this bar; must be set before the bar becomes active

    void OnCreate() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(ValidationSceneNavBarActionSet& actions) override;
};

} // namespace warren
