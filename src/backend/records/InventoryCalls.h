#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Requests and responses for the use of the player's items.
namespace warren {

struct RedeemRequest {
    static constexpr auto LevelPlays = "zb2.levelPlay.reward"; // refills the plays to the daily number

    std::string productId;
    std::string annotation; // the reason for redeeming the product
};

struct RedeemResponse {
    std::optional<Inventory> inventory;
};

struct InventoryItemRequest {
    std::string inventoryItemId;
};

struct ClaimBatchRequest {
    std::vector<std::string> inventoryItemIds;
};

struct ClaimItemResponse {
    std::optional<Inventory> inventory;
    std::optional<int32_t> itemsCount;
    std::string claimMessage;
    std::vector<InventoryRewards::Reward> eggRewards; // the contents of claimed eggs and presents
    std::optional<Encounter> encounter;               // set if the claim has started an encounter
};

struct UseSlowTimeResponse {
    int32_t slowtimesRemaining = 0;
};

struct ListSaleRequest : InventoryItemRequest {
    Web2Price price;
};

struct ListSaleResponse {
    std::optional<Item> equippedRabbit; // set if the sale has changed the equipped rabbit
};

// Equips a rabbit, or a ring on the rabbit with the id `rabbitInventoryItemId`.
struct EquipItemRequest : InventoryItemRequest {
    std::string rabbitInventoryItemId;
};

struct MergeItemsRequest {
    std::vector<std::string> inventoryItemIds;
    int32_t itemsCount = 0;
};

struct MergeItemsResponse {
    std::optional<ItemInfo> itemInfo; // the new item
    int32_t itemsCount = 0;
    int32_t raffleTicketsEarned = 0;
};

template<> Record<RedeemRequest> Describe();
template<> Record<RedeemResponse> Describe();
template<> Record<InventoryItemRequest> Describe();
template<> Record<ClaimBatchRequest> Describe();
template<> Record<ClaimItemResponse> Describe();
template<> Record<UseSlowTimeResponse> Describe();
template<> Record<ListSaleRequest> Describe();
template<> Record<ListSaleResponse> Describe();
template<> Record<EquipItemRequest> Describe();
template<> Record<MergeItemsRequest> Describe();
template<> Record<MergeItemsResponse> Describe();

} // namespace warren
