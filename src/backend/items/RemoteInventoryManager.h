#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/InventoryCalls.h"
#include "level/UserLevelReplay.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Manages the player's items. `UserData::Current()` is updated before the completion runs.
class RemoteInventoryManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<Inventory>> GetInventory(Component* requester, GenericCompletion<Inventory> completion = {});

    // Gives the player a free product.
    Task<RequestResult<RedeemResponse>> RedeemProduct(const RedeemRequest& redeem, Component* requester,
                                                      GenericCompletion<RedeemResponse> completion = {});
    // Refills the player's remaining plays. Used if there is no advertisement to watch instead.
    Task<RequestResult<RedeemResponse>> RedeemLevelPlaysReward(Component* requester,
                                                               GenericCompletion<RedeemResponse> completion = {});

    // Gives the player the `claimableUses` of the items. Callers that keep copies of these items must then set
    // `claimableUses` to 0.
    Task<RequestResult<ClaimItemResponse>> ClaimItem(const std::string& itemId, Component* requester,
                                                     GenericCompletion<ClaimItemResponse> completion = {});
    Task<RequestResult<ClaimItemResponse>> ClaimBatch(const std::vector<std::string>& itemIds, Component* requester,
                                                      GenericCompletion<ClaimItemResponse> completion = {});

    // Returns a recorded round that solves the level.
    Task<RequestResult<UserLevelReplay>> UseHint(std::string_view levelId, Component* requester,
                                                 GenericCompletion<UserLevelReplay> completion = {});
    Task<RequestResult<UseSlowTimeResponse>> UseSlowTime(std::string_view levelId, Component* requester,
                                                         GenericCompletion<UseSlowTimeResponse> completion = {});

    // Offers the item for sale at the price in its listing.
    Task<RequestResult<ListSaleResponse>> ListSale(const InventoryItem& item, Component* requester,
                                                   GenericCompletion<ListSaleResponse> completion = {});
    Task<RequestResult<bool>> CancelSale(const InventoryItem& item, Component* requester,
                                         GenericCompletion<bool> completion = {});

    Task<RequestResult<bool>> EquipItem(const EquipItemRequest& request, Component* requester,
                                        GenericCompletion<bool> completion = {});
    Task<RequestResult<bool>> UnequipItem(const InventoryItemRequest& request, Component* requester,
                                          GenericCompletion<bool> completion = {});

    // Merges several items of one class into a rarer one.
    Task<RequestResult<MergeItemsResponse>> MergeItems(const MergeItemsRequest& request, Component* requester,
                                                       GenericCompletion<MergeItemsResponse> completion = {});

    // Updates the player's records. Call it after every response with claimed items.
    static void OnItemsClaimed(const ClaimItemResponse& response);

private:
    static constexpr int SaleTimeout = 60;

    Task<RequestResult<ClaimItemResponse>> Claim(std::string_view path, std::string body, Component* requester,
                                                 GenericCompletion<ClaimItemResponse> completion);
};

} // namespace warren
