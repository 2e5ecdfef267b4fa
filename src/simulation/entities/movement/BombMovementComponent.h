#pragma once

#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

// Lights the bomb when another entity pushes it.
class BombMovementComponent final : public MovementComponent {
protected:
    void MoveOperationWillStart(MoveOperation& operation) override;
};

} // namespace warren
