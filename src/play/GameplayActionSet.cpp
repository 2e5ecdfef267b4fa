/*
 * Refreshes the actions once per frame and reduces them to one direction. If several are pressed
 * in the same frame, the first in the order up, right, down, left wins, and the stick comes last.
 */
#include "play/GameplayActionSet.h"

#include <cmath>

namespace warren {

void GameplayActionSet::Update() {
    for (PlayerAction* action : All())
        action->Update();
}

Direction GameplayActionSet::MoveDirection() const {
    if (moveUp.WasPressed())
        return Direction::North;
    if (moveRight.WasPressed())
        return Direction::East;
    if (moveDown.WasPressed())
        return Direction::South;
    if (moveLeft.WasPressed())
        return Direction::West;
    return moveInDirection.WasPressed() ? GetLeftStickDirection() : Direction::None;
}

Direction GameplayActionSet::GetLeftStickDirection() const {
    constexpr float DeadZone = 0.4f;
    // A tilt of (0.3, 0.2) has a length of about 0.36 and is ignored.
    const bool isMeant = std::hypot(leftStick.x, leftStick.y) > DeadZone;
    return isMeant ? DirectionExtensions::ToDirection(leftStick) : Direction::None;
}

} // namespace warren
