/*
 * Tells whether the rabbit is free to move and which way it looks. Turn() writes the stick's
 * direction into the skeleton animation, and LookDirection() reads it from there, or falls back on
 * the direction of movement.
 */
#include "play/Steering.h"

#include "play/GameplayControls.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

// Whether the rabbit stands on an active ice pit, or is moving onto one. The pit then freezes the rabbit, whatever the
// player does. Always false before the first move, because nothing can freeze the rabbit then.
bool IsOnIcePit(const LevelEntity& player, const LevelEntity* ground) {
    const FreezableComponent* freezable = player.freezableComponent;
    // A hop towards a pit counts before the rabbit has arrived, because the projected landing is
    // tested as well as the ground.
    return freezable && freezable->freezesAnimation && !freezable->skipUpdates &&
           (GroundComponentExtensions::ContainsActiveIcePit(ground) ||
            GroundComponentExtensions::ContainsActiveIcePit(
                MovementComponentExtensions::ProjectedLandingEntity(&player)));
}

} // namespace

bool Steering::IsHeld(const LevelEntity& player) {
    using namespace GroundComponentExtensions;
    using namespace MovementComponentExtensions;
    // The same ground serves the portal and the ice pit test. For holes only the movement in or
    // out counts here.
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(&player, false);
    return DestroyComponentExtensions::IsDestroyed(&player) ||
           FreezableComponentExtensions::IsAnimationFrozen(&player) || IsSlipping(&player) || ContainsPortal(ground) ||
           IsMovingInOrOutHole(&player) || IsMovingInOrOutPortal(&player) || IsOnIcePit(player, ground);
}

void Steering::Turn(const LevelEntity& player, const GameplayControls& controls) {
    // The stick counts as being at rest if the controller or its action set is off.
    const Direction direction = controls.controllerEnabled && controls.actionSet.isEnabled
                                    ? controls.actionSet.GetLeftStickDirection()
                                    : Direction::None;
    const bool isStruggling = player.groundedComponent && player.groundedComponent->IsAttemptingToUnstick();
    // A stick at rest leaves the last turn in place instead of clearing it. A rabbit that moves or
    // struggles to get unstuck keeps its direction too.
    if (direction == Direction::None || player.isMoving || isStruggling)
        return;
    player.skeletonAnimationComponent->direction = direction;
}

Direction Steering::LookDirection(const LevelEntity& player) {
    // None means that no turn is set. A turn to the east wins even if the rabbit faces north.
    const Direction turned = player.skeletonAnimationComponent->direction;
    return turned == Direction::None ? MovementComponentExtensions::FacingDirection(player) : turned;
}

} // namespace warren
