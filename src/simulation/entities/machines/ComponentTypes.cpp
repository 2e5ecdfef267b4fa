/*
 * Registers nineteen machine component types, each under a string that equals its class name. The
 * list holds base classes such as ToggleComponent as well as the classes derived from them,
 * because each is a component in its own right.
 */
#include "simulation/entities/EntityComponentTypes.h"
#include "simulation/entities/machines/BombTriggerComponent.h"
#include "simulation/entities/machines/BreakableGroundTriggerComponent.h"
#include "simulation/entities/machines/EngineComponent.h"
#include "simulation/entities/machines/EngineToggleComponent.h"
#include "simulation/entities/machines/GroundPositionalMovementComponent.h"
#include "simulation/entities/machines/GroundToggleComponent.h"
#include "simulation/entities/machines/LeverSwitchComponent.h"
#include "simulation/entities/machines/LockTriggerComponent.h"
#include "simulation/entities/machines/PaddleComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/machines/PistonToggleComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "simulation/entities/machines/SawRotationalMovementComponent.h"
#include "simulation/entities/machines/SpikesToggleComponent.h"
#include "simulation/entities/machines/SwitchComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"
#include "simulation/entities/machines/TurretRotationalMovementComponent.h"

namespace warren {

// The compiler doesn't compare the string with the type, so a line that is copied and changed in
// only one place still builds. Change both together.
void AddMachineComponents(ComponentTypes& types) {
    types.Add<BombTriggerComponent>("BombTriggerComponent");
    types.Add<BreakableGroundTriggerComponent>("BreakableGroundTriggerComponent");
    types.Add<LockTriggerComponent>("LockTriggerComponent");
    types.Add<ToggleComponent>("ToggleComponent");
    types.Add<EngineToggleComponent>("EngineToggleComponent");
    types.Add<GroundToggleComponent>("GroundToggleComponent");
    types.Add<PistonToggleComponent>("PistonToggleComponent");
    types.Add<SpikesToggleComponent>("SpikesToggleComponent");
    // Not to be confused with EngineToggleComponent above: that one decides what a toggle does to
    // an engine, while this one holds the interval and whether the engine runs. An engine uses
    // both.
    types.Add<ToggleEngineComponent>("ToggleEngineComponent");
    types.Add<SwitchComponent>("SwitchComponent");
    types.Add<LeverSwitchComponent>("LeverSwitchComponent");
    types.Add<PositionalMovementComponent>("PositionalMovementComponent");
    types.Add<GroundPositionalMovementComponent>("GroundPositionalMovementComponent");
    types.Add<RotationalMovementComponent>("RotationalMovementComponent");
    types.Add<SawRotationalMovementComponent>("SawRotationalMovementComponent");
    types.Add<TurretRotationalMovementComponent>("TurretRotationalMovementComponent");
    // A piston and its paddle are separate entities. PistonComponent finds its partner through the
    // paddleComponent of the second entity, so a working piston needs this type and the next.
    types.Add<PistonComponent>("PistonComponent");
    types.Add<PaddleComponent>("PaddleComponent");
    types.Add<EngineComponent>("EngineComponent");
}

} // namespace warren
