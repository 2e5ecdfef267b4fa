#pragma once

#include "simulation/entities/items/ItemComponent.h"

namespace warren {

// Makes ground. Whoever picks it up on the way into the water is saved by it.
class LandPotionItemComponent final : public ItemComponent {
public:
    void DidAddToInventory(LevelEntity& owner) override;
};

} // namespace warren
