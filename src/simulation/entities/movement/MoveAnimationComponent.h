#pragma once

#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/animation/AnimationTrack.h"
#include "simulation/entities/movement/MoveOperation.h"

namespace warren {

class MovementComponent;

// Chooses and plays the animation for a step.
class MoveAnimationComponent : public EntityComponent {
public:
    AnimationTrack animationTrack = AnimationTrack::Primary;

    static const Record<MoveAnimationComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.moveAnimationComponent, this); }

    virtual std::string_view AnimationNameForMoveType(MoveOperation::Type type) const;

    // Turns the entity, too: towards its destination or, if it was thrown back, towards what it recoils from.
    void PlayAnimation(MovementComponent& movement, const MoveOperation& operation) const;
};

class CharacterMoveAnimationComponent final : public MoveAnimationComponent {
public:
    std::string_view AnimationNameForMoveType(MoveOperation::Type type) const override;
};

} // namespace warren
