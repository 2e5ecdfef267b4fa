/*
 * Registers the movement component types, each under a string that matches its class name.
 */
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/movement/BombMovementComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/EnemyMovementComponent.h"
#include "simulation/entities/movement/FreeMovementComponent.h"
#include "simulation/entities/movement/MoveAnimationComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

// The strings are independent of the class names, so renaming a class doesn't rename its
// registered type. A base class and its subclasses are separate entries: BombMovementComponent
// needs its own line although MovementComponent is registered too. A new movement component has to
// be added here in the same way.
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
