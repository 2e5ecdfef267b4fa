#pragma once

#include "engine/input/PlayerAction.h"

#include <array>

namespace warren {

// The keys for the buttons beside a level. Each means the same in every scene: K leads back, N leads to the next level.
// Actions that leave the level have a second key, in case the player uses the first one for moving.
struct GameplaySceneNavBarActionSet {
    PlayerAction restart{"Restart", {Key::R, ControllerControl::Action2}};
    PlayerAction enterRealm{"Enter Realm",
                            {Key::K, Key::M, ControllerControl::Action3, ControllerControl::RightTrigger}};
    PlayerAction skip{"Skip", {Key::N, Key::J, ControllerControl::RightBumper}};
    PlayerAction useHint{"Use Hint", {Key::H, ControllerControl::Action4}};
    PlayerAction useSlowTime{"Use Slow Time", {Key::T, ControllerControl::Action3}};
    PlayerAction copyLink{"Copy Link", {Key::L, ControllerControl::LeftBumper}};
    PlayerAction toggleInfo{"Toggle Info", {Key::I}};
    PlayerAction displayQuests{"Display Quests", {Key::Q, ControllerControl::Action4}};
    std::array<PlayerAction*, 8> All() {
        return {&restart, &enterRealm, &skip, &useHint, &useSlowTime, &copyLink, &toggleInfo, &displayQuests};
    }

    GameplaySceneNavBarActionSet();
};

} // namespace warren
