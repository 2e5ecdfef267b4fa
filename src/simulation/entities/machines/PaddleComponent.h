#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

class PistonComponent;

// The part of a piston that pushes others. It is an entity of its own.
class PaddleComponent : public EntityComponent, public IEnvironmentRemoveListener {
public:
    // Null if the paddle is detached from its piston.
    PistonComponent* piston = nullptr;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.paddleComponent, this); }
    void OnPool() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void DetachFromPiston();
};

} // namespace warren
