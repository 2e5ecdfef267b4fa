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

// Back to the builder, and another name. Its button stands beside those that every level has.
class ValidationSceneNavBarKeyListener final : public KeyListener<ValidationSceneNavBarActionSet> {
public:
    Button* buildButton = nullptr;
    Button* renameButton = nullptr; // stands elsewhere; set before the start

    void OnCreate() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(ValidationSceneNavBarActionSet& actions) override;
};

} // namespace warren
