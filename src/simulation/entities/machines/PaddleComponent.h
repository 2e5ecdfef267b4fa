#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

class PistonComponent;

// What a piston pushes with.
class PaddleComponent : public EntityComponent, public IEnvironmentRemoveListener {
public:
    // Null when the two have lost each other.
    PistonComponent* piston = nullptr;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.paddleComponent, this); }
    void OnPool() override;
    void OnEnvironmentWillRemove(LevelEnvironment& environment) override;

    void DetachFromPiston();
};

} // namespace warren
