#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

struct WinLevelModalActionSet {
    PlayerAction upVote{"Up Vote", {Key::U, ControllerControl::RightBumper}};
    PlayerAction downVote{"Down Vote", {Key::D, ControllerControl::LeftBumper}};
    std::array<PlayerAction*, 2> All() { return {&upVote, &downVote}; }
};

// Lets keys and a controller rate the level.
class WinLevelModalKeyListener final : public KeyListener<WinLevelModalActionSet> {
    void OnActionSetCreated() override;
    void UpdateActions(WinLevelModalActionSet& actions) override;
};

} // namespace warren
