#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// Something that a character takes up by walking into it. What lies in the level never moves into an inventory: the
// carrier gets an item of the same kind that is in no level, and that one is told about its owner.
class ItemComponent : public EntityComponent {
public:
    // Whether it is shown to the player while carried.
    bool displayInHUD = true;

    std::string idleSound; // while it lies in the level
    std::string pickupSound;
    std::string usageSound;
    std::string pickupMessageKey;
    std::string pickupParticles = "ItemPickupParticles";

    static const Record<ItemComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.itemComponent, this); }
    void OnUnpooled() override;
    void OnPool() override;

    // By a character with an inventory. Whoever calls it removes the item from the level afterwards.
    virtual void PickUpByEntity(LevelEntity& other);

    virtual void DidAddToInventory(LevelEntity&) {}
    virtual void DidRemoveFromInventory(LevelEntity&) {}
};

} // namespace warren
