#pragma once

#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

// Movement of the rabbit, and base class for the movement of enemies.
class CharacterMovementComponent : public MovementComponent {
public:
    // Name of the particles that appear when the character runs over grass.
    std::string runParticles;

    static const Record<CharacterMovementComponent>& Settings();

    int DurationInTimeScaledTicksForMoveType(MoveOperation::Type type) const override;

protected:
    void MoveOperationDidStart(MoveOperation& operation) override;
};

} // namespace warren
