#pragma once

#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

// Of the rabbit, and the base of the enemies'.
class CharacterMovementComponent : public MovementComponent {
public:
    // Raised by running over grass.
    std::string runParticles;

    static const Record<CharacterMovementComponent>& Settings();

    int DurationInTimeScaledTicksForMoveType(MoveOperation::Type type) const override;

protected:
    void MoveOperationDidStart(MoveOperation& operation) override;
};

} // namespace warren
