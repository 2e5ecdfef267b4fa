/*
 * Detaching clears the pointers on both sides, so neither the paddle nor the piston keeps one to a
 * partner that has left.
 */
#include "simulation/entities/machines/PaddleComponent.h"

#include "simulation/entities/ComponentSlots.h"
#include "simulation/entities/machines/PistonComponent.h"

namespace warren {

void PaddleComponent::OnPool() {
    piston = nullptr;
}

void PaddleComponent::OnEnvironmentWillRemove(LevelEnvironment&) {
    DetachFromPiston();
}

void PaddleComponent::DetachFromPiston() {
    if (piston)
        piston->paddle = nullptr;
    piston = nullptr;
}

} // namespace warren
