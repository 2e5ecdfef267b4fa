#pragma once

#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "backend/records/MemberHash.h"
#include "backend/records/StoreProduct.h"
#include "backend/records/User.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// Requests and responses for purchases, from the game or from other players.
namespace warren {

// An item that belongs to another player.
struct UserMarketProduct : IStoreProduct {
    std::string itemClass;
    std::string user; // id of the owner
    std::string inventoryItem;
    ItemInfo itemInfo;
    bool isEquipped = false;
    std::string origin;         // a ListingOrigin
    std::optional<Price> price; // set while the item is for sale
    std::optional<int32_t> marketFee;

    bool IsForSale() const { return price.has_value(); }
    bool IsCurrentUserProduct() const { return user == User::Current().id; }

    const std::string& ItemClassName() const override { return itemClass; }
    void SetItemClassName(std::string name) override { itemClass = std::move(name); }
    Price AskingPrice() const override { return price.value_or(Price()); }
    void SetAskingPrice(const Price& asked) override { price = asked; }
    std::string FormattedDisplayPrice() const override;
    void GetDisplayName(Component* caller, const NameCompletion& completion) const override;

    // Compares only the items, not their prices.
    friend bool operator==(const UserMarketProduct& a, const UserMarketProduct& b) {
        return a.inventoryItem == b.inventoryItem;
    }
    int32_t GetHashCode() const { return MemberHash().Add(inventoryItem).Value(); }
};

struct GetStoreProductsResponse {
    std::vector<StoreProductWithClassProduct> storeProducts;
    std::vector<std::string> ownedProducts; // ids of products whose rabbit or ring the player owns
};

struct GetMarketInfoResponse {
    float feeRate = 0; // the share of a price that the market keeps
    int32_t expirationDays = 0;
};

namespace ItemFilterStatus {

inline constexpr auto Listed = "listed";
inline constexpr auto Unlisted = "unlisted";
inline constexpr auto Sales = "sale";
inline constexpr auto Listings = "listing";
inline constexpr auto Offers = "offer";
inline constexpr auto Transfers = "transfer";

} // namespace ItemFilterStatus

// Filters by all criteria that aren't empty.
struct InventoryItemsFilter {
    std::string usernameOrAddress;
    std::string userId;
    std::vector<std::string> itemClass;
    std::vector<CurrencyType> currency;
    std::vector<std::string> status; // constants of ItemFilterStatus
};

struct GetInventoryItemsRequest {
    struct Sort {
        static constexpr auto PriceAsc = "price-asc";
        static constexpr auto RarityDesc = "rarity-desc";
    };

    InventoryItemsFilter filter;
    std::string sort;            // a constant of Sort
    std::optional<int32_t> page; // from 0
};

struct GetInventoryItemsResponse {
    std::vector<InventoryItem> result;
    std::optional<int32_t> nextPage;
    OrderedMap<UserInfo> userInfoById; // the owners of the items
};

struct GetMergeableUserItemsResponse : GetInventoryItemsResponse {
    int32_t requiredItemCount = 0; // number of items needed for one merge
    int32_t missingItemCount = 0;  // number of items that the player lacks for a first merge
};

struct Purchase {
    std::string id; // given by the server
    std::string storeProduct;
    std::string subStoreProduct; // the chosen product, if `storeProduct` stands for a whole class
    std::string annotation;      // where in the game the purchase was made
    std::string paymentMethod;
};

struct CreatePurchaseRequest {
    Purchase purchase;
    Price price; // as shown to the player; the purchase fails if it has changed
};

struct CreatePurchaseResponse {
    std::string id;
};

struct ValidateResponse {
    std::string purchaseId;
    std::string storeProductId;
    std::optional<Inventory> inventory;
    int32_t itemsCount = 0;
    std::vector<std::string> purchasedBuilderItemIds;
    std::string purchaseMessage;
    std::optional<Item> equippedRabbit; // set if the player now wears the purchased rabbit
};

struct PurchaseUserItemRequest {
    std::string inventoryItemId;
    Price price; // as shown to the player; the purchase fails if it has changed
};

struct PurchaseUserItemResponse {
    std::optional<Inventory> inventory;
    std::optional<int32_t> itemsCount;
    std::optional<int32_t> sellerItemsCount;
    std::optional<Item> equippedRabbit;
};

// The server's response to a purchase from the game or from another player.
struct PurchaseResponse : std::variant<ValidateResponse, PurchaseUserItemResponse> {
    using variant::variant;
};

template<> Record<UserMarketProduct> Describe();
template<> Record<GetStoreProductsResponse> Describe();
template<> Record<GetMarketInfoResponse> Describe();
template<> Record<InventoryItemsFilter> Describe();
template<> Record<GetInventoryItemsRequest> Describe();
template<> Record<GetInventoryItemsResponse> Describe();
template<> Record<GetMergeableUserItemsResponse> Describe();
template<> Record<Purchase> Describe();
template<> Record<CreatePurchaseRequest> Describe();
template<> Record<CreatePurchaseResponse> Describe();
template<> Record<ValidateResponse> Describe();
template<> Record<PurchaseUserItemRequest> Describe();
template<> Record<PurchaseUserItemResponse> Describe();

} // namespace warren
