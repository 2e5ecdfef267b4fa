#pragma once

#include "ui/keys/KeyListener.h"

#include <array>

namespace warren {

struct WinLevelModalActionSet {
    PlayerAction upVote{"Up Vote", {Key::U, ControllerControl::RightBumper}};
    PlayerAction downVote{"Down Vote", {Key::D, ControllerControl::LeftBumper}};
    PlayerAction copyLink{"Copy Link", {Key::L}}; // during a level, L copies the link, too
    std::array<PlayerAction*, 3> All() { return {&upVote, &downVote, &copyLink}; }

    WinLevelModalActionSet();
};

// Lets keys and a controller rate the level.
class WinLevelModalKeyListener final : public KeyListener<WinLevelModalActionSet> {
    void OnActionSetCreated() override;
    void UpdateActions(WinLevelModalActionSet& actions) override;

    float _secondsListened = 0;
};

} // namespace warren
