#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// For parts of another entity, such as the paddle of a piston: the ground of the owner counts as their own.
class GroundedDelegateComponent : public EntityComponent {
public:
    LevelEntity* groundedDelegate = nullptr;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.groundedDelegateComponent, this); }
    void OnPool() override { groundedDelegate = nullptr; }

    LevelEntity* GroundEntityToCenterTo() const;
};

} // namespace warren
