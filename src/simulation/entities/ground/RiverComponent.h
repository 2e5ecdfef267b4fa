#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A river, which flows in the direction of its tile object. RiverCollisionComponent makes it carry floating objects.
class RiverComponent : public EntityComponent {
public:
    // Time to cross one tile: 96, 64 or 32 by speed. The river is slow if its speed is invalid.
    int moveDurationInTimeScaledTicks = 0;

    std::string idleSound;

    static const Record<RiverComponent>& Settings();

    void OnUnpooled() override;
    void OnPool() override;
};

} // namespace warren
