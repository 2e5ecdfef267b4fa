/*
 * Keeps the link between a paddle and its piston consistent when the paddle is pooled or its
 * environment goes away.
 */
#include "entities/machines/PaddleComponent.h"

#include "entities/ComponentSlots.h"
#include "entities/machines/PistonComponent.h"

namespace warren {

void PaddleComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.paddleComponent, this);
}

void PaddleComponent::OnPool() {
    piston = nullptr;
}

void PaddleComponent::OnEnvironmentWillRemove(LevelEnvironment&) {
    DetachFromPiston();
}

// Clears the piston's pointer back first, while it can still be reached. A second call does
// nothing.
void PaddleComponent::DetachFromPiston() {
    if (piston)
        piston->paddle = nullptr;
    piston = nullptr;
}

} // namespace warren
