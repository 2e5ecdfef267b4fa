#include "play/GameplayActionSet.h"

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

} // namespace warren
