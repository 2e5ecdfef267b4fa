#pragma once

#include "simulation/entities/items/ItemComponent.h"

namespace warren {

// A potion that creates ground. It is used immediately if the character picks it up while moving off the ground.
class LandPotionItemComponent final : public ItemComponent {
public:
    void DidAddToInventory(LevelEntity& owner) override;
};

} // namespace warren
