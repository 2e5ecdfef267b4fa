/*
 * Fills a ComponentTypes table with the movement components, from position tracking and easing to
 * move animations, each under a string that repeats its class name.
 */
#include "entities/EntityComponentTypes.h"
#include "entities/movement/BombMovementComponent.h"
#include "entities/movement/CooldownComponent.h"
#include "entities/movement/EasingComponent.h"
#include "entities/movement/EnemyMovementComponent.h"
#include "entities/movement/FreeMovementComponent.h"
#include "entities/movement/MoveAnimationComponent.h"
#include "entities/movement/PositionTracker.h"

namespace warren {

// MovementComponent, CharacterMovementComponent and CharacterMoveAnimationComponent have no
// include of their own here; they come in through the headers listed above, so removing one of
// those can break this list.
void AddMovementComponents(ComponentTypes& types) {
    types.Add<PositionTracker>("PositionTracker");
    types.Add<EasingComponent>("EasingComponent");
    types.Add<CooldownComponent>("CooldownComponent");
    types.Add<MovementComponent>("MovementComponent");
    types.Add<CharacterMovementComponent>("CharacterMovementComponent");
    types.Add<EnemyMovementComponent>("EnemyMovementComponent");
    types.Add<BombMovementComponent>("BombMovementComponent");
    types.Add<FreeMovementComponent>("FreeMovementComponent");
    types.Add<MoveAnimationComponent>("MoveAnimationComponent");
    types.Add<CharacterMoveAnimationComponent>("CharacterMoveAnimationComponent");
}

} // namespace warren
