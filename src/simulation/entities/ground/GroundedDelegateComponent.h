#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// On a part that stands wherever its owner stands.
class GroundedDelegateComponent : public EntityComponent {
public:
    LevelEntity* groundedDelegate = nullptr;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.groundedDelegateComponent, this); }
    void OnPool() override { groundedDelegate = nullptr; }

    LevelEntity* GroundEntityToCenterTo() const;
};

} // namespace warren
