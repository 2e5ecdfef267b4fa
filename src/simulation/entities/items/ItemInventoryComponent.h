#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/items/CrownComponent.h"

#include <string_view>
#include <vector>

namespace warren {

// The items that a character carries: any number, but only one crown.
class ItemInventoryComponent final : public EntityComponent {
public:
    // The argument is the item in the level, which still exists.
    Event<ItemComponent&> onItemPickedUp;

    // Arguments: the item, which still exists, and the position where it is used.
    Event<ItemComponent&, Vector2> onItemUsed;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.itemInventoryComponent, this); }
    void OnPool() override;

    // In the order in which they were picked up.
    const std::vector<ItemComponent*>& Items() const { return _items; }

    void PickUpItem(ItemComponent& item);

    // Adds a new item of that kind, without sound or message. Does nothing if the owner is in no level.
    void GiveItem(std::string_view itemName);

    // Uses up the item: afterwards it no longer exists.
    void UseItem(ItemComponent& item, Vector2 position);

    // Both return the matching item that was picked up first, or null.
    ItemComponent* ItemWithName(std::string_view itemName) const;
    ItemComponent* ItemWithType(ItemType type) const;

    // Null if the character wears no crown.
    CrownComponent* GetCurrentCrown() const;
    bool HasCrownType(ElementalType elementalType) const;

    // Replaces a worn crown by the normal crown, which has no element.
    void RemoveCrown();

private:
    std::vector<ItemComponent*> _items;
};

namespace ItemInventoryComponentExtensions {

bool HasCrown(const LevelEntity* entity, ElementalType elementalType);

} // namespace ItemInventoryComponentExtensions

} // namespace warren
