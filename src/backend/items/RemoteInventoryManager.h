#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/InventoryCalls.h"
#include "level/UserLevelReplay.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What the player owns. `UserData::Current()` knows of each change before the completion runs.
class RemoteInventoryManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<Inventory>> GetInventory(Component* requester, GenericCompletion<Inventory> completion = {});

    // For products that cost nothing.
    Task<RequestResult<RedeemResponse>> RedeemProduct(const RedeemRequest& redeem, Component* requester,
                                                      GenericCompletion<RedeemResponse> completion = {});
    // New plays for a player who has none left, when there is no advertisement to pay with.
    Task<RequestResult<RedeemResponse>> RedeemLevelPlaysReward(Component* requester,
                                                               GenericCompletion<RedeemResponse> completion = {});

    // Afterwards there is nothing left to claim of the items; whoever holds their records notes it there.
    Task<RequestResult<ClaimItemResponse>> ClaimItem(const std::string& itemId, Component* requester,
                                                     GenericCompletion<ClaimItemResponse> completion = {});
    Task<RequestResult<ClaimItemResponse>> ClaimBatch(const std::vector<std::string>& itemIds, Component* requester,
                                                      GenericCompletion<ClaimItemResponse> completion = {});

    // The round that shows the solution.
    Task<RequestResult<UserLevelReplay>> UseHint(std::string_view levelId, Component* requester,
                                                 GenericCompletion<UserLevelReplay> completion = {});
    Task<RequestResult<UseSlowTimeResponse>> UseSlowTime(std::string_view levelId, Component* requester,
                                                         GenericCompletion<UseSlowTimeResponse> completion = {});

    // At the price of the item's listing.
    Task<RequestResult<ListSaleResponse>> ListSale(const InventoryItem& item, Component* requester,
                                                   GenericCompletion<ListSaleResponse> completion = {});
    Task<RequestResult<bool>> CancelSale(const InventoryItem& item, Component* requester,
                                         GenericCompletion<bool> completion = {});

    Task<RequestResult<bool>> EquipItem(const EquipItemRequest& request, Component* requester,
                                        GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> UnequipItem(const InventoryItemRequest& request, Component* requester,
                                          GenericCompletion<bool> completion = {});

    // Several items of one class become a rarer one.
    Task<RequestResult<MergeItemsResponse>> MergeItems(const MergeItemsRequest& request, Component* requester,
                                                       GenericCompletion<MergeItemsResponse> completion = {});

    // For every call that lets the player claim something.
    static void OnItemsClaimed(const ClaimItemResponse& response);

private:
    static constexpr int SaleTimeout = 60;

    Task<RequestResult<ClaimItemResponse>> Claim(std::string_view path, std::string body, Component* requester,
                                                 GenericCompletion<ClaimItemResponse> completion);
};

} // namespace warren
