/*
 * Maps the type of a step to an animation name, and plays the name stored in a step while turning
 * the entity to match. An empty name means no animation: PlayAnimation then returns before it
 * changes any direction.
 */
#include "simulation/entities/movement/MoveAnimationComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

const Record<MoveAnimationComponent>& MoveAnimationComponent::Settings() {
    static const Record<MoveAnimationComponent> Fields = {
        Component::Settings(),
        {"animationTrack", &MoveAnimationComponent::animationTrack},
    };
    return Fields;
}

std::string_view MoveAnimationComponent::AnimationNameForMoveType(MoveOperation::Type type) const {
    return type == MoveOperation::Type::None ? "" : "move";
}

void MoveAnimationComponent::PlayAnimation(MovementComponent& movement, const MoveOperation& operation) const {
    if (operation.baseAnimationName.empty())
        return;

    Direction direction = movement.direction;
    // A recoil to the west plays the animation facing east and stores east as the movement
    // direction, too. Without a tile direction, the entity keeps the direction that it had.
    if (operation.tileDirection != Direction::None) {
        const bool isRecoil = operation.type == MoveOperation::Type::Recoil;
        direction = isRecoil ? DirectionExtensions::Opposite(operation.tileDirection) : operation.tileDirection;
        if (isRecoil)
            movement.direction = direction;
    }
    // A frozen entity keeps its facing, although a recoil has already changed its movement
    // direction above.
    if (!FreezableComponentExtensions::IsAnimationFrozen(entity))
        movement.SetFacingDirection(direction);
    // At a time scale of 0.5, a step that ignores slow time gets an animation scale of 1 / 0.5 =
    // 2.
    const auto animation = EntityAnimationExtensions::SetSkeletonAnimation(
        *entity, animationTrack, operation.baseAnimationName, false, direction);
    // Slow time doesn't slow down this step, so it must not slow down the animation, either.
    if (animation && operation.ShouldUseConstantTimeScale())
        animation->timeScale = 1 / entity->environment->TimeScale();
}

std::string_view CharacterMoveAnimationComponent::AnimationNameForMoveType(MoveOperation::Type type) const {
    switch (type) {
    case MoveOperation::Type::Move:
        return "run";
    case MoveOperation::Type::Recoil:
        return "stun";
    case MoveOperation::Type::Slip:
        return "slip";
    case MoveOperation::Type::None:
        break;
    }
    return "";
}

} // namespace warren
