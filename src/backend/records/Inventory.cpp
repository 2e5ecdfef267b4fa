#include "backend/records/Inventory.h"

#include "engine/Record.h"

namespace warren {

template<> Record<Inventory> Describe() {
    return {
        {"hint", &Inventory::hint},
        {"slowtime", &Inventory::slowtime},
        {"gem", &Inventory::gem},
        {"gold", &Inventory::gold},
    };
}

template<> Record<InventoryItem::SourceInfo> Describe() {
    using SourceInfo = InventoryItem::SourceInfo;
    return {
        {"skinName", &SourceInfo::skinName},
        {"displayName", &SourceInfo::displayName},
        {"rarity", &SourceInfo::rarity},
        {"nftTokenId", &SourceInfo::nftTokenId},
        {"mint", &SourceInfo::mint},
        {"numberId", &SourceInfo::numberId},
        {"ethAddress", &SourceInfo::ethAddress},
        {"solAddress", &SourceInfo::solAddress},
        {"isCustodial", &SourceInfo::isCustodial},
    };
}

template<> Record<InventoryItem> Describe() {
    return {
        {"id", &InventoryItem::id},
        {"user", &InventoryItem::user},
        {"itemClass", &InventoryItem::itemClass},
        {"initialUses", &InventoryItem::initialUses},
        {"claimableUses", &InventoryItem::claimableUses},
        {"storeProduct", &InventoryItem::storeProduct},
        {"universalListing", &InventoryItem::universalListing},
        {"sourceInfo", &InventoryItem::sourceInfo},
        {"equippedRing", &InventoryItem::equippedRing},
        {"isEquipped", &InventoryItem::isEquipped},
    };
}

template<> Record<InventoryRewards::Reward> Describe() {
    return {
        {"inventoryItem", &InventoryRewards::Reward::inventoryItem},
        {"itemInfo", &InventoryRewards::Reward::itemInfo},
    };
}

template<> Record<InventoryRewards> Describe() {
    return {
        {"inventory", &InventoryRewards::inventory},
        {"rewards", &InventoryRewards::rewards},
    };
}

} // namespace warren
