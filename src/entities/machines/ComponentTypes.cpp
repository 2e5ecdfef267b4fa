/*
 * Fills a ComponentTypes table with the machine components: triggers, toggles, switches,
 * movements, and the piston, paddle and engine. Each entry ties a C++ type to a string that
 * repeats its class name. The function keeps no state of its own and only adds to the table that
 * the caller passes in.
 */
#include "entities/EntityComponentTypes.h"
#include "entities/machines/BombTriggerComponent.h"
#include "entities/machines/BreakableGroundTriggerComponent.h"
#include "entities/machines/EngineComponent.h"
#include "entities/machines/EngineToggleComponent.h"
#include "entities/machines/GroundPositionalMovementComponent.h"
#include "entities/machines/GroundToggleComponent.h"
#include "entities/machines/LeverSwitchComponent.h"
#include "entities/machines/LockTriggerComponent.h"
#include "entities/machines/PaddleComponent.h"
#include "entities/machines/PistonComponent.h"
#include "entities/machines/PistonToggleComponent.h"
#include "entities/machines/PositionalMovementComponent.h"
#include "entities/machines/RotationalMovementComponent.h"
#include "entities/machines/SawRotationalMovementComponent.h"
#include "entities/machines/SpikesToggleComponent.h"
#include "entities/machines/SwitchComponent.h"
#include "entities/machines/ToggleComponent.h"
#include "entities/machines/ToggleEngineComponent.h"
#include "entities/machines/TurretRotationalMovementComponent.h"

namespace warren {

// Nothing ties the string to the template argument at compile time, so a renamed class still
// builds with its old string here; change both together. A new machine component needs its include
// above as well as a line in this list.
void AddMachineComponents(ComponentTypes& types) {
    types.Add<BombTriggerComponent>("BombTriggerComponent");
    types.Add<BreakableGroundTriggerComponent>("BreakableGroundTriggerComponent");
    types.Add<LockTriggerComponent>("LockTriggerComponent");
    types.Add<ToggleComponent>("ToggleComponent");
    types.Add<EngineToggleComponent>("EngineToggleComponent");
    types.Add<GroundToggleComponent>("GroundToggleComponent");
    types.Add<PistonToggleComponent>("PistonToggleComponent");
    types.Add<SpikesToggleComponent>("SpikesToggleComponent");
    // Not the same type as EngineToggleComponent, which is registered above: the two names hold
    // the same words in a different order and are easily swapped.
    types.Add<ToggleEngineComponent>("ToggleEngineComponent");
    types.Add<SwitchComponent>("SwitchComponent");
    types.Add<LeverSwitchComponent>("LeverSwitchComponent");
    types.Add<PositionalMovementComponent>("PositionalMovementComponent");
    types.Add<GroundPositionalMovementComponent>("GroundPositionalMovementComponent");
    types.Add<RotationalMovementComponent>("RotationalMovementComponent");
    types.Add<SawRotationalMovementComponent>("SawRotationalMovementComponent");
    types.Add<TurretRotationalMovementComponent>("TurretRotationalMovementComponent");
    types.Add<PistonComponent>("PistonComponent");
    types.Add<PaddleComponent>("PaddleComponent");
    types.Add<EngineComponent>("EngineComponent");
}

} // namespace warren
