/*
 * Converts items between ItemInfo and InventoryItem, works out their prices and ownership, and
 * maps the inventory records to their field names. The constructor and GetItemInfo are
 * counterparts, which carry over the same members and follow the equipped ring. AskingPrice,
 * SetAskingPrice and FormattedDisplayPrice depend on the `web2Price` of the item's listing;
 * without it, the price is a default one and a new price is ignored.
 */
#include "backend/records/Inventory.h"

#include "backend/items/RemoteItemManager.h"
#include "backend/records/User.h"
#include "core/IntExtensions.h"
#include "engine/Record.h"

#include <typeinfo>

namespace warren {

// ItemInfo supplies no owner, uses or listing, so the new item belongs to nobody, isn't claimable
// and isn't for sale.
InventoryItem::InventoryItem(const ItemInfo& info) : id(info.inventoryItemId), itemClass(info.itemClass) {
    sourceInfo.emplace();
    sourceInfo->skinName = info.skinName;
    sourceInfo->numberId = info.numberId;
    sourceInfo->nftTokenId = info.nftTokenId;
    // Runs this constructor again for the ring, which gets its own object and shares nothing with
    // `info`.
    if (info.equippedRing)
        equippedRing = std::make_shared<InventoryItem>(*info.equippedRing);
}

InventoryItem InventoryItem::WhitelistKeyInventoryItem(const std::string& userId) {
    InventoryItem item;
    item.user = userId;
    item.itemClass = ItemClass::WhitelistKey;
    return item;
}

// A class that stands for no currency is priced as Free but keeps its amount: 5 claimable uses
// give an amount of 5.
Price InventoryItem::ClaimablePrice() const {
    return {claimableUses, ItemClass::ToCurrencyType(itemClass).value_or(CurrencyType::Free)};
}

// Without the check for an empty owner, an item that has none would count as the player's whenever
// the current user's id is empty as well.
bool InventoryItem::IsCurrentUserProduct() const {
    return !user.empty() && user == User::Current().id;
}

// Owner, uses and listing get lost here, so an item that is rebuilt from the result isn't equal to
// this one if it had claimable uses.
ItemInfo InventoryItem::GetItemInfo() const {
    ItemInfo info;
    info.itemClass = itemClass;
    info.inventoryItemId = id;
    if (sourceInfo) {
        info.skinName = sourceInfo->skinName;
        info.numberId = sourceInfo->numberId;
        info.nftTokenId = sourceInfo->nftTokenId;
    }
    if (equippedRing)
        info.equippedRing = std::make_shared<ItemInfo>(equippedRing->GetItemInfo());
    return info;
}

Price InventoryItem::AskingPrice() const {
    if (!universalListing || !universalListing->web2Price)
        return {};
    const Price& price = *universalListing->web2Price;
    return price;
}

// The cast limits the assignment to the Price part, so anything that the listing's own price type
// adds to it keeps its value.
void InventoryItem::SetAskingPrice(const Price& asked) {
    if (universalListing && universalListing->web2Price)
        static_cast<Price&>(*universalListing->web2Price) = asked;
}

std::string InventoryItem::FormattedDisplayPrice() const {
    return IntExtensions::ToLocaleString(AskingPrice().amount);
}

void InventoryItem::GetDisplayName(Component* caller, const NameCompletion& completion) const {
    RemoteItemManager::GetItemName(sourceInfo ? sourceInfo->skinName : "", caller, completion);
}

// GetHashCode uses the same id, class and claimable uses. A member that is added to the hash must
// be compared here too, or equal items could get different hashes. The typeid check keeps an
// object of a derived class from being equal to a plain item.
bool operator==(const InventoryItem& a, const InventoryItem& b) {
    return typeid(a) == typeid(b) && a.id == b.id && a.itemClass == b.itemClass && a.claimableUses == b.claimableUses;
}

OrderedMap<std::vector<InventoryItem>>
InventoryItemExtensions::BatchByItemClass(const std::vector<InventoryItem>& items) {
    OrderedMap<std::vector<InventoryItem>> batches;
    // The first item of a class creates its batch, and later ones are appended: classes A, B, A
    // give a batch A with two items, then B with one.
    for (const InventoryItem& item : items)
        batches[item.itemClass].push_back(item);
    return batches;
}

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
