#include "entities/machines/PaddleComponent.h"

#include "entities/ComponentSlots.h"
#include "entities/ground/GroundedComponent.h"
#include "entities/machines/PistonComponent.h"
#include "entities/machines/PositionalMovementComponent.h"

namespace warren {

void PaddleComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.paddleComponent, this);
}

void PaddleComponent::OnPool() {
    piston = nullptr;
    _mayRideGround = true;
}

void PaddleComponent::OnEnvironmentWillRemove(LevelEnvironment&) {
    DetachFromPiston();
}

// The piston has its turn before the ground moves it; a paddle on moving ground catches up.
void PaddleComponent::SyncedUpdate(int, int) {
    if (!_mayRideGround || !piston)
        return;
    const LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(piston->entity, false);
    _mayRideGround = PositionalMovementComponentExtensions::HasPositionalMovement(ground);
    if (_mayRideGround)
        piston->UpdatePaddlePosition();
}

void PaddleComponent::DetachFromPiston() {
    if (piston)
        piston->paddle = nullptr;
    piston = nullptr;
}

} // namespace warren
