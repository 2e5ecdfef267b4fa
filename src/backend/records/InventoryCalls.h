#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/Inventory.h"
#include "backend/records/Item.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What is sent and answered when players use what they own.
namespace warren {

struct RedeemRequest {
    static constexpr auto LevelPlays = "zb2.levelPlay.reward"; // as many plays as a day begins with

    std::string productId;
    std::string annotation; // why it is redeemed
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
    std::vector<InventoryRewards::Reward> eggRewards; // what has come out of eggs and presents
    std::optional<Encounter> encounter;               // one that the claim has started
};

struct UseSlowTimeResponse {
    int32_t slowtimesRemaining = 0;
};

struct ListSaleRequest : InventoryItemRequest {
    Web2Price price;
};

struct ListSaleResponse {
    std::optional<Item> equippedRabbit; // when it is another one now
};

// A rabbit, or a ring and the rabbit that gets it.
struct EquipItemRequest : InventoryItemRequest {
    std::string rabbitInventoryItemId;
};

struct MergeItemsRequest {
    std::vector<std::string> inventoryItemIds;
    int32_t itemsCount = 0;
};

struct MergeItemsResponse {
    std::optional<ItemInfo> itemInfo; // what the merge has made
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
