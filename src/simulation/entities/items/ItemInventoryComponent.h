#pragma once

#include "engine/Event.h"
#include "engine/Vector.h"
#include "simulation/entities/EntityComponent.h"
#include "simulation/entities/items/CrownComponent.h"

#include <string_view>
#include <vector>

namespace warren {

// What a character carries: any number of items, but one crown.
class ItemInventoryComponent final : public EntityComponent {
public:
    // With the item that lay in the level, which is still there.
    Event<ItemComponent&> onItemPickedUp;

    // With the place where it is used. The item still exists.
    Event<ItemComponent&, Vector2> onItemUsed;

    void TakeSlots(ComponentSlots& slots) override { Take(slots.itemInventoryComponent, this); }
    void OnPool() override;

    // In the order in which they were picked up.
    const std::vector<ItemComponent*>& Items() const { return _items; }

    void PickUpItem(ItemComponent& item);

    // A new item of that kind, without the noise of picking one up. Nothing for an owner that is in no level.
    void GiveItem(std::string_view itemName);

    // The item ceases to exist.
    void UseItem(ItemComponent& item, Vector2 position);

    // The earliest of them, null when there is none.
    ItemComponent* ItemWithName(std::string_view itemName) const;
    ItemComponent* ItemWithType(ItemType type) const;

    // Null when none is worn.
    CrownComponent* GetCurrentCrown() const;
    bool HasCrownType(ElementalType elementalType) const;

    // The normal crown takes the place of another.
    void RemoveCrown();

private:
    std::vector<ItemComponent*> _items;
};

namespace ItemInventoryComponentExtensions {

bool HasCrown(const LevelEntity* entity, ElementalType elementalType);

} // namespace ItemInventoryComponentExtensions

} // namespace warren
