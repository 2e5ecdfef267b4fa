#pragma once

#include "backend/records/Item.h"
#include "backend/records/MemberHash.h"
#include "backend/records/StoreProduct.h"
#include "backend/records/UniversalListing.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// The player's consumable items and currencies.
namespace warren {

struct Inventory {
    int32_t hint = 0;
    int32_t slowtime = 0;
    int32_t gem = 0;
    int32_t gold = 0;
};

// The item's appearance and origin.
struct InventoryItemSourceInfo {
    std::string skinName;
    std::string displayName;
    Rarity rarity = Rarity::Common;
    std::optional<int32_t> nftTokenId;
    std::string mint;
    std::optional<int32_t> numberId;
    std::string ethAddress;
    std::string solAddress;
    std::optional<bool> isCustodial;
};

struct InventoryItem : IStoreProduct {
    using SourceInfo = InventoryItemSourceInfo;

    std::string id;
    std::string user; // id of the owner
    std::string itemClass;
    int32_t initialUses = 0;
    int32_t claimableUses = 0; // granted, but not yet claimed
    std::string storeProduct;
    std::optional<UniversalListing> universalListing; // set while the item is for sale
    std::optional<SourceInfo> sourceInfo;
    std::shared_ptr<InventoryItem> equippedRing; // only for rabbits
    bool isEquipped = false;

    InventoryItem() = default;
    explicit InventoryItem(const ItemInfo& info);
    // Creates the entry for whitelist keys in the player's list of items.
    static InventoryItem WhitelistKeyInventoryItem(const std::string& userId);

    bool IsClaimable() const { return claimableUses > 0; }
    Price ClaimablePrice() const;
    bool IsForSale() const { return universalListing.has_value(); }
    bool IsCurrentUserProduct() const;

    ItemInfo GetItemInfo() const;

    const std::string& ItemClassName() const override { return itemClass; }
    void SetItemClassName(std::string name) override { itemClass = std::move(name); }
    Price AskingPrice() const override;
    void SetAskingPrice(const Price& asked) override; // has no effect if the item isn't for sale
    std::string FormattedDisplayPrice() const override;
    void GetDisplayName(Component* caller, const NameCompletion& completion) const override;

    // Compares the items and their claimable amounts, but not their listings.
    friend bool operator==(const InventoryItem& a, const InventoryItem& b);
    int32_t GetHashCode() const { return MemberHash().Add(id).Add(itemClass).Add(claimableUses).Value(); }
};

namespace InventoryItemExtensions {

// Groups the items by class, in the order in which the classes first appear.
OrderedMap<std::vector<InventoryItem>> BatchByItemClass(const std::vector<InventoryItem>& items);

} // namespace InventoryItemExtensions

// The response of all calls that give the player something.
struct InventoryRewards {
    struct Reward {
        std::optional<InventoryItem> inventoryItem;
        std::optional<ItemInfo> itemInfo;
    };

    std::optional<Inventory> inventory; // the player's total after the rewards were added
    std::vector<Reward> rewards;
};

template<> Record<Inventory> Describe();
template<> Record<InventoryItem::SourceInfo> Describe();
template<> Record<InventoryItem> Describe();
template<> Record<InventoryRewards::Reward> Describe();
template<> Record<InventoryRewards> Describe();

} // namespace warren
