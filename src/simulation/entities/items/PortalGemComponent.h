#pragma once

#include "simulation/entities/items/ItemComponent.h"

namespace warren {

// A gem that opens the exit of the level when it is picked up.
class PortalGemComponent final : public ItemComponent {
public:
    void PickUpByEntity(LevelEntity& other) override;
};

} // namespace warren
