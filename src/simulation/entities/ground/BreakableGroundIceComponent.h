#pragma once

#include "simulation/entities/EntityComponent.h"

namespace warren {

// Ground made of ice. It is slippery until fire has melted it completely.
class BreakableGroundIceComponent : public EntityComponent {
public:
    void OnCreate() override;
};

} // namespace warren
