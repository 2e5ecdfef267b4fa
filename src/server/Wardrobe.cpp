#include "server/Wardrobe.h"

#include "server/Items.h"

#include <memory>

namespace warren::Wardrobe {

namespace {

InventoryItem FindWearable(const Call& call, const std::string& id, std::string_view itemClass) {
    InventoryItem item = Items::FindOwn(call, id);
    if (item.itemClass != itemClass || item.IsForSale())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    return item;
}

// Puts a ring on a rabbit. The default rabbit only wears a ring while it is the player's current rabbit.
void PutOn(const Call& call, Player& player, const std::string& ringId, const std::string& rabbitId) {
    const InventoryItem ring = FindWearable(call, ringId, ItemClass::Ring);
    if (rabbitId.empty()) {
        Items::TakeOff(call, ring.id);
        player.data.equippedRabbit = DefaultItem(ItemClass::Rabbit);
        player.data.equippedRabbit.equippedRing = std::make_shared<ItemInfo>(ring.GetItemInfo());
        return;
    }
    Items::TakeOff(call, FindWearable(call, rabbitId, ItemClass::Rabbit).id);
    call.data.Run("UPDATE inventoryItems SET rabbit = ? WHERE id = ?", rabbitId, ring.id);
}

// Makes the rabbit `rabbitId` the player's current one. Unless this rabbit already has a ring, it gets the ring of the
// previous rabbit.
void ChangeRabbit(const Call& call, Item& worn, const std::string& rabbitId) {
    const InventoryItem rabbit = FindWearable(call, rabbitId, ItemClass::Rabbit);
    if (worn.equippedRing && !rabbit.equippedRing)
        call.data.Run("UPDATE inventoryItems SET rabbit = ? WHERE id = ?", rabbit.id,
                      worn.equippedRing->inventoryItemId);
    worn.inventoryItemId = rabbit.id;
}

bool HasAnother(const Call& call, const InventoryItem& item) {
    return call.data
        .Select("SELECT 1 FROM inventoryItems WHERE user = ? AND id <> ? AND itemClass = ? "
                "AND json ->> '$.sourceInfo.skinName' = ?",
                call.userId, item.id, item.itemClass, item.sourceInfo->skinName)
        .Next();
}

} // namespace

void Wear(const Call& call, Player& player, const std::string& itemId, const std::string& rabbitId) {
    if (itemId == rabbitId || Items::FindOwn(call, itemId).itemClass == ItemClass::Rabbit)
        ChangeRabbit(call, player.data.equippedRabbit, itemId);
    else
        PutOn(call, player, itemId, rabbitId);
    Items::UpdatePlayer(call, player);
}

void WearNew(const Call& call, Player& player, const std::string& itemId) {
    if (!HasAnother(call, Items::FindOwn(call, itemId)))
        Wear(call, player, itemId, player.data.equippedRabbit.inventoryItemId);
}

} // namespace warren::Wardrobe
