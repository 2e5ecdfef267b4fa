/*
 * Sends the requests about the player's items and copies what the responses report into the shared
 * UserData. Methods that change local data wait for the response, update UserData on success, and
 * only then tell the completion. The others hand the completion straight to SendRequestAsync, as
 * nothing has to happen in between. A failed or empty result leaves UserData untouched.
 */
#include "backend/items/RemoteInventoryManager.h"

#include "backend/records/UserData.h"

#include <utility>

namespace warren {

Task<RequestResult<Inventory>> RemoteInventoryManager::GetInventory(Component* requester,
                                                                    GenericCompletion<Inventory> completion) {
    auto result = co_await SendRequestAsync<Inventory>(GETRequest("/inventory"), requester);
    if (result.success)
        UserData::UpdateInventory(result.success->responseObject);
    // Has to follow the update, so that a completion which reads UserData finds the new inventory.
    // Failed results are passed on as well.
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<RedeemResponse>>
RemoteInventoryManager::RedeemProduct(const RedeemRequest& redeem, Component* requester,
                                      GenericCompletion<RedeemResponse> completion) {
    // `redeem` is a reference that the coroutine does not copy, so it is read only while the
    // request is built. A read after the wait could reach a temporary that is gone, such as the
    // one RedeemLevelPlaysReward passes.
    auto result =
        co_await SendRequestAsync<RedeemResponse>(AtStake(POSTRequest("/inventory/redeem")), ToJson(redeem), requester);
    // A successful response may lack an inventory, and the stored one is then kept.
    if (result.success && result.success->responseObject.inventory)
        UserData::UpdateInventory(*result.success->responseObject.inventory);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<RedeemResponse>>
RemoteInventoryManager::RedeemLevelPlaysReward(Component* requester, GenericCompletion<RedeemResponse> completion) {
    return RedeemProduct({RedeemRequest::LevelPlays, "UNFILLED_INTERSTITIAL"}, requester, std::move(completion));
}

Task<RequestResult<ClaimItemResponse>>
RemoteInventoryManager::ClaimItem(const std::string& itemId, Component* requester,
                                  GenericCompletion<ClaimItemResponse> completion) {
    return Claim("/inventory/v2/claim", ToJson(InventoryItemRequest{itemId}), requester, std::move(completion));
}

Task<RequestResult<ClaimItemResponse>>
RemoteInventoryManager::ClaimBatch(const std::vector<std::string>& itemIds, Component* requester,
                                   GenericCompletion<ClaimItemResponse> completion) {
    return Claim("/inventory/claimBatch", ToJson(ClaimBatchRequest{itemIds}), requester, std::move(completion));
}

// Common path of ClaimItem and ClaimBatch, which differ only in path and body, so a claim updates
// UserData in the same way for one item or many. `path` is a view and has to be used before the
// wait, while the body is owned by the coroutine.
Task<RequestResult<ClaimItemResponse>> RemoteInventoryManager::Claim(std::string_view path, std::string body,
                                                                     Component* requester,
                                                                     GenericCompletion<ClaimItemResponse> completion) {
    auto result = co_await SendRequestAsync<ClaimItemResponse>(AtStake(POSTRequest(path)), std::move(body), requester);
    if (result.success)
        OnItemsClaimed(result.success->responseObject);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<UserLevelReplay>> RemoteInventoryManager::UseHint(std::string_view levelId, Component* requester,
                                                                     GenericCompletion<UserLevelReplay> completion) {
    // The level id becomes part of the path and is therefore escaped. UserData is not changed
    // here: the caller gets the replay from the result or the completion.
    return SendRequestAsync<UserLevelReplay>(GETRequest("/inventory/useHint/" + Url::Escape(levelId)), requester,
                                             std::move(completion));
}

Task<RequestResult<UseSlowTimeResponse>>
RemoteInventoryManager::UseSlowTime(std::string_view levelId, Component* requester,
                                    GenericCompletion<UseSlowTimeResponse> completion) {
    return SendRequestAsync<UseSlowTimeResponse>(GETRequest("/inventory/useSlowTime/" + Url::Escape(levelId)),
                                                 requester, std::move(completion));
}

Task<RequestResult<ListSaleResponse>> RemoteInventoryManager::ListSale(const InventoryItem& item, Component* requester,
                                                                       GenericCompletion<ListSaleResponse> completion) {
    ListSaleRequest request;
    request.inventoryItemId = item.id;
    // Both the listing and its price can be absent, and the listing has to be tested first. If
    // either is missing, the request keeps its default price; with a `web2Price` of 30, it asks
    // for 30.
    if (item.universalListing && item.universalListing->web2Price)
        request.price = *item.universalListing->web2Price;
    auto result = co_await SendRequestAsync<ListSaleResponse>(POSTRequest("/inventory/listSale", SaleTimeout),
                                                              ToJson(request), requester);
    // The equipped rabbit is replaced only if the response names one, so other listings leave it
    // alone.
    if (result.success && result.success->responseObject.equippedRabbit)
        UserData::UpdateEquippedRabbit(*result.success->responseObject.equippedRabbit);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<bool>> RemoteInventoryManager::CancelSale(const InventoryItem& item, Component* requester,
                                                             GenericCompletion<bool> completion) {
    // Success changes nothing in UserData here, unlike in ListSale, so a caller that needs the new
    // state of the item has to get it separately.
    return SendRequestAsync<bool>(POSTRequest("/inventory/cancelSale", SaleTimeout),
                                  ToJson(InventoryItemRequest{item.id}), requester, std::move(completion));
}

Task<RequestResult<bool>> RemoteInventoryManager::EquipItem(const EquipItemRequest& request, Component* requester,
                                                            GenericCompletion<bool> completion) {
    // UserData keeps its old equipment after this call. The same holds for UnequipItem, so callers
    // must not expect either to update it.
    return SendRequestAsync<bool>(PUTRequest("/inventory/equipItem"), ToJson(request), requester,
                                  std::move(completion));
}

Task<RequestResult<bool>> RemoteInventoryManager::UnequipItem(const InventoryItemRequest& request, Component* requester,
                                                              GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(PUTRequest("/inventory/unequipItem"), ToJson(request), requester,
                                  std::move(completion));
}

Task<RequestResult<MergeItemsResponse>>
RemoteInventoryManager::MergeItems(const MergeItemsRequest& request, Component* requester,
                                   GenericCompletion<MergeItemsResponse> completion) {
    auto result = co_await SendRequestAsync<MergeItemsResponse>(AtStake(POSTRequest("/inventory/mergeItems")),
                                                                ToJson(request), requester);
    // The count is taken only together with `itemInfo`. A successful response without that item
    // leaves the stored count unchanged, but the completion still gets the result.
    if (result.success && result.success->responseObject.itemInfo)
        UserData::Current().itemsCount = result.success->responseObject.itemsCount;
    Tell(completion, result);
    co_return result;
}

// Applies the parts of a claim independently of each other. A response with an `itemsCount` of 12
// but no inventory sets the count to 12, keeps the stored inventory, and still passes on the
// rewards.
void RemoteInventoryManager::OnItemsClaimed(const ClaimItemResponse& response) {
    if (response.inventory)
        UserData::UpdateInventory(*response.inventory);
    // Comes after the inventory update, so that a count given by the response is the one that
    // remains.
    if (response.itemsCount)
        UserData::Current().itemsCount = *response.itemsCount;
    UserData::TakeRewards(response.eggRewards);
}

} // namespace warren
