#pragma once

#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

// Whoever moves a bomb may set it off.
class BombMovementComponent final : public MovementComponent {
protected:
    void MoveOperationWillStart(MoveOperation& operation) override;
};

} // namespace warren
