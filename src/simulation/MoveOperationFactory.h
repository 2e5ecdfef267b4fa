#pragma once

#include "simulation/entities/movement/MoveOperation.h"

#include <vector>

namespace warren {

// Makes every step of the game, with the rules by which it is queued. Steps that nobody holds any more are used again.
class MoveOperationFactory {
public:
    MoveOperationPtr MoveOperationForMoveInDirection(LevelEntity& entity, Direction direction, LevelEntity* mover);
    MoveOperationPtr MoveOperationForSlipInDirection(LevelEntity& entity, Direction direction);
    MoveOperationPtr MoveOperationForRecoilInDirection(LevelEntity& entity, Direction direction, LevelEntity* mover);

private:
    MoveOperationPtr Make(LevelEntity& entity, MoveOperation::Type type, Direction direction);

    std::vector<MoveOperationPtr> _made;
};

} // namespace warren
