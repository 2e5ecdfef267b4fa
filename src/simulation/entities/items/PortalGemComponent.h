#pragma once

#include "simulation/entities/items/ItemComponent.h"

namespace warren {

// Opens the exit of the level.
class PortalGemComponent final : public ItemComponent {
public:
    void PickUpByEntity(LevelEntity& other) override;
};

} // namespace warren
