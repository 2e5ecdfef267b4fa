#pragma once

#include "core/Direction.h"
#include "engine/input/PlayerAction.h"

#include <array>

namespace warren {

// The actions that the player can trigger with the keyboard or a controller.
class GameplayActionSet {
public:
    PlayerAction moveUp{"Move Up", {Key::W, Key::Up, ControllerControl::DPadUp}};
    PlayerAction moveRight{"Move Right", {Key::D, Key::Right, ControllerControl::DPadRight}};
    PlayerAction moveDown{"Move Down", {Key::S, Key::Down, ControllerControl::DPadDown}};
    PlayerAction moveLeft{"Move Left", {Key::A, Key::Left, ControllerControl::DPadLeft}};
    PlayerAction moveInDirection{"Move In Direction", {ControllerControl::Action1}};
    PlayerAction zoomOut{"Display Container Items", {Key::Space, ControllerControl::LeftTrigger}};
    PlayerAction confirm{"Confirm", {Key::Return, Key::KeypadEnter}};

    std::array<PlayerAction*, 7> All() {
        return {&moveUp, &moveRight, &moveDown, &moveLeft, &moveInDirection, &zoomOut, &confirm};
    }

    Vector2 leftStick; // position of the controller's left stick; zero in the centre

    bool isEnabled = true;

    // Call this once per frame.
    void Update();

    // The direction that was pressed in this frame, or None.
    Direction MoveDirection() const;
    // None if the stick is only tilted slightly, as by a resting thumb.
    Direction GetLeftStickDirection() const;
};

} // namespace warren
