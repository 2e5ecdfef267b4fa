#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// A river, which flows in the direction of its tile object. RiverCollisionComponent makes it carry floating objects.
class RiverComponent : public EntityComponent {
public:
    // Time to cross one tile: 96 in a slow river, 64 or 32 in faster ones. A river with an invalid speed is slow.
    int moveDurationInTimeScaledTicks = 0;

    std::string idleSound;

    static const Record<RiverComponent>& Settings();

    void OnUnpooled() override;
    void OnPool() override;
};

} // namespace warren
