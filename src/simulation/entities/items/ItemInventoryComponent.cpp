/*
 * Keeps the list of carried items and tells each item when it joins or leaves. PickUpItem() plays
 * the cues and hands over to GiveItem(), which takes a fresh item of the same name from the pool.
 * UseItem() is the way back to the pool, also for a crown that a new one replaces.
 */
#include "simulation/entities/items/ItemInventoryComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <utility>

namespace warren {

// Returns the carried items to the pool. A worn crown needn't be taken off: its changes to the wearer are reset when
// the wearer is reused.
void ItemInventoryComponent::OnPool() {
    // The list is emptied before the first item is pooled, so it never holds an item that is
    // already back in the pool.
    for (const ItemComponent* item : std::exchange(_items, {}))
        entity->environment->entityPool->PoolEntity(*item->entity);
}

void ItemInventoryComponent::PickUpItem(ItemComponent& item) {
    Cues::PlaySound(*entity, item.pickupSound);
    Cues::ShowMessage(*entity, item.pickupMessageKey, Cue::MessageKind::PickUp);
    Cues::SpawnParticles(*item.entity, item.pickupParticles);
    GiveItem(item.entity->entityName);
    // Raised last, so listeners already find the new item in Items(), unless it was used up at
    // once.
    onItemPickedUp.Raise(item);
}

void ItemInventoryComponent::GiveItem(std::string_view itemName) {
    if (!entity->environment)
        return;
    const LevelEntity* copy = entity->environment->entityPool->UnpoolEntity(itemName, nullptr);
    if (!copy)
        return;

    ItemComponent& item = *copy->itemComponent;
    CrownComponent* wornCrown = GetCurrentCrown();
    // The old crown must go before the new one is added. Otherwise the new crown would save rules
    // that the old one had changed, and would later restore those. This also raises onItemUsed and
    // plays the old crown's usage sound.
    if (copy->crownComponent && wornCrown)
        UseItem(*wornCrown, {});
    // The item is listed before it is told, so that DidAddToInventory() can already find it here
    // and use it up. Don't touch the item after that call.
    _items.push_back(&item);
    item.DidAddToInventory(*entity);
}

void ItemInventoryComponent::UseItem(ItemComponent& item, Vector2 position) {
    // Listeners and the item itself see an inventory without the item. Pooling comes last, because
    // the steps before it still need the item.
    std::erase(_items, &item);
    onItemUsed.Raise(item, position);
    Cues::PlaySound(*entity, item.usageSound);
    item.DidRemoveFromInventory(*entity);
    entity->environment->entityPool->PoolEntity(*item.entity);
}

ItemComponent* ItemInventoryComponent::ItemWithName(std::string_view itemName) const {
    const auto item =
        std::ranges::find_if(_items, [itemName](const ItemComponent* i) { return i->entity->entityName == itemName; });
    return item == _items.end() ? nullptr : *item;
}

ItemComponent* ItemInventoryComponent::ItemWithType(ItemType type) const {
    const auto item =
        std::ranges::find_if(_items, [type](const ItemComponent* i) { return i->entity->kind.IsItemType(type); });
    return item == _items.end() ? nullptr : *item;
}

CrownComponent* ItemInventoryComponent::GetCurrentCrown() const {
    const ItemComponent* crown = ItemWithType(ItemType::Crown);
    return crown ? crown->entity->crownComponent : nullptr;
}

bool ItemInventoryComponent::HasCrownType(ElementalType elementalType) const {
    const CrownComponent* crown = GetCurrentCrown();
    return crown && crown->GetElementalType() == elementalType;
}

void ItemInventoryComponent::RemoveCrown() {
    // Giving the normal crown makes GiveItem() use up the worn one. Without a worn crown, nothing
    // is given.
    if (GetCurrentCrown())
        GiveItem("crown_normal");
}

bool ItemInventoryComponentExtensions::HasCrown(const LevelEntity* entity, ElementalType elementalType) {
    return entity && entity->itemInventoryComponent && entity->itemInventoryComponent->HasCrownType(elementalType);
}

} // namespace warren
