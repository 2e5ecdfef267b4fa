#pragma once

#include "simulation/entities/movement/MoveOperation.h"

#include <vector>

namespace warren {

// Creates all steps, and sets whether they may interrupt each other. Reuses steps that are no longer needed.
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
