#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Makes a part of another entity, such as the paddle of a piston, stand on the ground of its owner.
class GroundedDelegateComponent : public EntityComponent {
public:
    LevelEntity* groundedDelegate = nullptr;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.groundedDelegateComponent, this); }
    void OnPool() override { groundedDelegate = nullptr; }

    LevelEntity* GroundEntityToCenterTo() const;
};

} // namespace warren
