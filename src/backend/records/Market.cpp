/*
 * Formats the price and looks up the name of another player's item, and maps the messages of the
 * store and the market to records. A client lists products or filters items page by page, then
 * sends a purchase with the price that the player saw. The responses to purchases carry the new
 * state of the inventory and of the equipped rabbit.
 */
#include "backend/records/Market.h"

#include "backend/items/RemoteItemManager.h"
#include "core/IntExtensions.h"
#include "engine/Record.h"

namespace warren {

// Formats only the amount, without the currency. An item that isn't for sale yields the amount of
// a default Price, so call IsForSale first to tell the two cases apart.
std::string UserMarketProduct::FormattedDisplayPrice() const {
    return IntExtensions::ToLocaleString(AskingPrice().amount);
}

// Looks the name up by skin name, not by item class or inventory id. The name goes to `completion`
// and isn't returned.
void UserMarketProduct::GetDisplayName(Component* caller, const NameCompletion& completion) const {
    RemoteItemManager::GetItemName(itemInfo.skinName, caller, completion);
}

template<> Record<UserMarketProduct> Describe() {
    return {
        {"itemClass", &UserMarketProduct::itemClass},
        {"user", &UserMarketProduct::user},
        {"inventoryItem", &UserMarketProduct::inventoryItem},
        {"itemInfo", &UserMarketProduct::itemInfo},
        {"isEquipped", &UserMarketProduct::isEquipped},
        {"origin", &UserMarketProduct::origin},
        {"price", &UserMarketProduct::price},
        {"marketFee", &UserMarketProduct::marketFee},
    };
}

// The first list has whole products and the second only ids, which have to be matched with the
// products.
template<> Record<GetStoreProductsResponse> Describe() {
    return {
        {"storeProducts", &GetStoreProductsResponse::storeProducts},
        {"ownedProducts", &GetStoreProductsResponse::ownedProducts},
    };
}

// The fee rate is a fraction, not a percentage: at 0.05, the market keeps 10 of a price of 200.
template<> Record<GetMarketInfoResponse> Describe() {
    return {
        {"feeRate", &GetMarketInfoResponse::feeRate},
        {"expirationDays", &GetMarketInfoResponse::expirationDays},
    };
}

// The lists are flagged to be left out when empty, so that an empty list doesn't act as a
// criterion that nothing meets. The two strings have no such flag.
template<> Record<InventoryItemsFilter> Describe() {
    return {
        {"usernameOrAddress", &InventoryItemsFilter::usernameOrAddress},
        {"userId", &InventoryItemsFilter::userId},
        {"itemClass", &InventoryItemsFilter::itemClass, Field::OmitEmpty},
        {"currency", &InventoryItemsFilter::currency, Field::OmitEmpty},
        {"status", &InventoryItemsFilter::status, Field::OmitEmpty},
    };
}

// The page is optional and counts from 0, so page 0 differs from an unset page.
template<> Record<GetInventoryItemsRequest> Describe() {
    return {
        {"filter", &GetInventoryItemsRequest::filter},
        {"sort", &GetInventoryItemsRequest::sort},
        {"page", &GetInventoryItemsRequest::page},
    };
}

// Owners are kept apart from the items, so one entry serves several items of the same owner.
template<> Record<GetInventoryItemsResponse> Describe() {
    return {
        {"result", &GetInventoryItemsResponse::result},
        {"nextPage", &GetInventoryItemsResponse::nextPage},
        {"userInfoById", &GetInventoryItemsResponse::userInfoById},
    };
}

// Extends the page of items with two counts, which are flagged to be left out when empty. If a
// merge needs 5 items and the player has 3, 2 are missing; with 5 items, the missing count is 0,
// which is also the member's default.
template<> Record<GetMergeableUserItemsResponse> Describe() {
    return {
        RecordOf<GetInventoryItemsResponse>(),
        {"requiredItemCount", &GetMergeableUserItemsResponse::requiredItemCount, Field::OmitEmpty},
        {"missingItemCount", &GetMergeableUserItemsResponse::missingItemCount, Field::OmitEmpty},
    };
}

template<> Record<Purchase> Describe() {
    return {
        {"id", &Purchase::id},
        {"storeProduct", &Purchase::storeProduct},
        {"subStoreProduct", &Purchase::subStoreProduct},
        {"annotation", &Purchase::annotation},
        {"paymentMethod", &Purchase::paymentMethod},
    };
}

template<> Record<CreatePurchaseRequest> Describe() {
    return {
        {"purchase", &CreatePurchaseRequest::purchase},
        {"price", &CreatePurchaseRequest::price},
    };
}

template<> Record<CreatePurchaseResponse> Describe() {
    return {
        {"id", &CreatePurchaseResponse::id},
    };
}

// "itemsCount" is a plain number here, so an unset count reads as 0. In PurchaseUserItemResponse
// it is optional and can be told from 0.
template<> Record<ValidateResponse> Describe() {
    return {
        {"purchaseId", &ValidateResponse::purchaseId},
        {"storeProductId", &ValidateResponse::storeProductId},
        {"inventory", &ValidateResponse::inventory},
        {"itemsCount", &ValidateResponse::itemsCount},
        {"purchasedBuilderItemIds", &ValidateResponse::purchasedBuilderItemIds},
        {"purchaseMessage", &ValidateResponse::purchaseMessage},
        {"equippedRabbit", &ValidateResponse::equippedRabbit},
    };
}

// Names the single inventory item to buy, whereas CreatePurchaseRequest names a store product.
template<> Record<PurchaseUserItemRequest> Describe() {
    return {
        {"inventoryItemId", &PurchaseUserItemRequest::inventoryItemId},
        {"price", &PurchaseUserItemRequest::price},
    };
}

template<> Record<PurchaseUserItemResponse> Describe() {
    return {
        {"inventory", &PurchaseUserItemResponse::inventory},
        {"itemsCount", &PurchaseUserItemResponse::itemsCount},
        {"sellerItemsCount", &PurchaseUserItemResponse::sellerItemsCount},
        {"equippedRabbit", &PurchaseUserItemResponse::equippedRabbit},
    };
}

} // namespace warren
