/*
 * Gives characters a fixed slip duration, and throws particles when an ordinary move starts on
 * grass.
 */
#include "simulation/entities/movement/CharacterMovementComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {

const Record<CharacterMovementComponent>& CharacterMovementComponent::Settings() {
    static const Record<CharacterMovementComponent> Fields = {
        MovementComponent::Settings(),
        {"runParticles", &CharacterMovementComponent::runParticles},
    };
    return Fields;
}

int CharacterMovementComponent::DurationInTimeScaledTicksForMoveType(MoveOperation::Type type) const {
    // Already in time-scaled ticks, so it must not be doubled like a duration in ticks.
    constexpr int SlipDuration = 12;
    return type == MoveOperation::Type::Slip ? SlipDuration
                                             : MovementComponent::DurationInTimeScaledTicksForMoveType(type);
}

void CharacterMovementComponent::MoveOperationDidStart(MoveOperation& operation) {
    MovementComponent::MoveOperationDidStart(operation);
    if (operation.type != MoveOperation::Type::Move)
        return;
    // This is the ground that the character leaves, and it may be null. Ground with a bottom layer
    // entity gives no particles. They are thrown against the move, so a run to the east throws
    // them west.
    const LevelEntity* ground = operation.FromLandingEntity();
    if (ground && ground->groundComponent->displaysGrassParticlesOnRun && !ground->groundComponent->BottomLayerEntity())
        Cues::ThrowParticles(*entity, runParticles, DirectionExtensions::Opposite(operation.tileDirection));
}

} // namespace warren
