#pragma once

#include "simulation/entities/EntityComponent.h"

#include <string>

namespace warren {

// An item that a character picks up by walking into it. The item in the level is removed. The character gets a new item
// of the same kind, which is in no level. DidAddToInventory() is called for the new item.
class ItemComponent : public EntityComponent {
public:
    // Whether the player sees the item on the screen while the rabbit carries it.
    bool displayInHUD = true;

    std::string idleSound; // played while the item lies in the level
    std::string pickupSound;
    std::string usageSound;
    std::string pickupMessageKey;
    std::string pickupParticles = "ItemPickupParticles";

    static const Record<ItemComponent>& Settings();

    void TakeSlots(ComponentSlots& slots) override { Take(slots.itemComponent, this); }
    void OnUnpooled() override;
    void OnPool() override;

    // Called when a character with an inventory picks up the item. The caller must remove the item from the level
    // afterwards.
    virtual void PickUpByEntity(LevelEntity& other);

    virtual void DidAddToInventory(LevelEntity&) {}
    virtual void DidRemoveFromInventory(LevelEntity&) {}
};

} // namespace warren
