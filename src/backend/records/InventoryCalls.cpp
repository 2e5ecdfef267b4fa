/*
 * Maps the requests and responses for redeeming, claiming, selling, equipping and merging items to
 * their field names. Requests about a single item share InventoryItemRequest, whose record is
 * built into those of the derived requests, while claiming a batch and merging send lists of ids.
 */
#include "backend/records/InventoryCalls.h"

#include "engine/Record.h"

namespace warren {

template<> Record<RedeemRequest> Describe() {
    return {
        {"productId", &RedeemRequest::productId},
        {"annotation", &RedeemRequest::annotation},
    };
}

template<> Record<RedeemResponse> Describe() {
    return {
        {"inventory", &RedeemResponse::inventory},
    };
}

// A change to these fields also changes ListSaleRequest and EquipItemRequest, which include this
// record.
template<> Record<InventoryItemRequest> Describe() {
    return {
        {"inventoryItemId", &InventoryItemRequest::inventoryItemId},
    };
}

template<> Record<ClaimBatchRequest> Describe() {
    return {
        {"inventoryItemIds", &ClaimBatchRequest::inventoryItemIds},
    };
}

// The count is optional here, so a missing count differs from a count of 0. In MergeItemsResponse
// it is a plain number that starts at 0.
template<> Record<ClaimItemResponse> Describe() {
    return {
        {"inventory", &ClaimItemResponse::inventory},       {"itemsCount", &ClaimItemResponse::itemsCount},
        {"claimMessage", &ClaimItemResponse::claimMessage}, {"eggRewards", &ClaimItemResponse::eggRewards},
        {"encounter", &ClaimItemResponse::encounter},
    };
}

template<> Record<UseSlowTimeResponse> Describe() {
    return {
        {"slowtimesRemaining", &UseSlowTimeResponse::slowtimesRemaining},
    };
}

// The nested record brings in `inventoryItemId` from the base struct, so it is sent beside
// `price`.
template<> Record<ListSaleRequest> Describe() {
    return {
        RecordOf<InventoryItemRequest>(),
        {"price", &ListSaleRequest::price},
    };
}

template<> Record<ListSaleResponse> Describe() {
    return {
        {"equippedRabbit", &ListSaleResponse::equippedRabbit},
    };
}

// The inherited id names the item to equip, and the second one the rabbit that receives it if the
// item is a ring.
template<> Record<EquipItemRequest> Describe() {
    return {
        RecordOf<InventoryItemRequest>(),
        {"rabbitInventoryItemId", &EquipItemRequest::rabbitInventoryItemId},
    };
}

template<> Record<MergeItemsRequest> Describe() {
    return {
        {"inventoryItemIds", &MergeItemsRequest::inventoryItemIds},
        {"itemsCount", &MergeItemsRequest::itemsCount},
    };
}

template<> Record<MergeItemsResponse> Describe() {
    return {
        {"itemInfo", &MergeItemsResponse::itemInfo},
        {"itemsCount", &MergeItemsResponse::itemsCount},
        {"raffleTicketsEarned", &MergeItemsResponse::raffleTicketsEarned},
    };
}

} // namespace warren
