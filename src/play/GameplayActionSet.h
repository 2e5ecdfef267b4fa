#pragma once

#include "core/Direction.h"

namespace warren {

// What the player can ask for with a keyboard or a controller, whatever keys are bound to it.
class GameplayActionSet {
public:
    class Action {
    public:
        bool isDown = false; // set by whoever reads the devices, before each frame

        bool WasPressed() const { return _hasChanged && _wasDown; }
        bool WasReleased() const { return _hasChanged && !_wasDown; }

        void Update() {
            _hasChanged = isDown != _wasDown;
            _wasDown = isDown;
        }

    private:
        bool _wasDown = false;
        bool _hasChanged = false;
    };

    Action moveUp;
    Action moveRight;
    Action moveDown;
    Action moveLeft;
    Action moveInDirection;
    Action zoomOut;
    Action confirm;

    Vector2 leftStick; // of the controller in use; zero when centred

    bool isEnabled = true;
    bool isFieldSelected = false; // a text field or a slider, which needs the keys for itself

    // Once a frame.
    void Update();

    // What was pressed this frame.
    Direction MoveDirection() const;
    Direction GetLeftStickDirection() const { return DirectionExtensions::ToDirection(leftStick); }
};

} // namespace warren
