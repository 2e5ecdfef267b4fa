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

// What a player owns.
namespace warren {

struct Inventory {
    int32_t hint = 0;
    int32_t slowtime = 0;
    int32_t gem = 0;
    int32_t gold = 0;
};

// The look of the item and where it came from.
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
    std::optional<UniversalListing> universalListing; // while it is for sale
    std::optional<SourceInfo> sourceInfo;
    std::shared_ptr<InventoryItem> equippedRing; // on a rabbit
    bool isEquipped = false;

    InventoryItem() = default;
    explicit InventoryItem(const ItemInfo& info);
    // The entry by which a player's items show that he may enter a closed group.
    static InventoryItem WhitelistKeyInventoryItem(const std::string& userId);

    bool IsClaimable() const { return claimableUses > 0; }
    Price ClaimablePrice() const;
    bool IsForSale() const { return universalListing.has_value(); }
    bool IsCurrentUserProduct() const;

    ItemInfo GetItemInfo() const;

    const std::string& ItemClassName() const override { return itemClass; }
    void SetItemClassName(std::string name) override { itemClass = std::move(name); }
    Price AskingPrice() const override;
    void SetAskingPrice(const Price& asked) override; // does nothing while it isn't for sale
    std::string FormattedDisplayPrice() const override;
    void GetDisplayName(Component* caller, const NameCompletion& completion) const override;

    // Whether it is the same item with as much to claim; its listing doesn't count.
    friend bool operator==(const InventoryItem& a, const InventoryItem& b);
    int32_t GetHashCode() const { return MemberHash().Add(id).Add(itemClass).Add(claimableUses).Value(); }
};

namespace InventoryItemExtensions {

// The classes come in the order in which they first appear.
OrderedMap<std::vector<InventoryItem>> BatchByItemClass(const std::vector<InventoryItem>& items);

} // namespace InventoryItemExtensions

// The answer of calls that give something.
struct InventoryRewards {
    struct Reward {
        std::optional<InventoryItem> inventoryItem;
        std::optional<ItemInfo> itemInfo;
    };

    std::optional<Inventory> inventory; // after the grant
    std::vector<Reward> rewards;
};

template<> Record<Inventory> Describe();
template<> Record<InventoryItem::SourceInfo> Describe();
template<> Record<InventoryItem> Describe();
template<> Record<InventoryRewards::Reward> Describe();
template<> Record<InventoryRewards> Describe();

} // namespace warren
