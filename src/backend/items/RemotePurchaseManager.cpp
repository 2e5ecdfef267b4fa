/*
 * Sends purchases to the backend and copies the outcome into the player's records. A product of
 * the game needs `CreatePurchase` first, which changes no records, and then `Validate` with the id
 * of that purchase. `PurchaseUserItem` does everything in one request. After a failure the records
 * stay as they are, but the completion still runs.
 */
#include "backend/items/RemotePurchaseManager.h"

#include "backend/records/UserData.h"

#include <utility>

namespace warren {

namespace {

// Applies what a validated purchase has changed. Absent parts leave the records untouched.
void TakeOver(const ValidateResponse& response) {
    if (response.inventory) {
        UserData::UpdateInventory(*response.inventory);
        // Taken only together with an inventory. In `PurchaseUserItem` the count is optional and
        // is checked on its own.
        UserData::Current().itemsCount = response.itemsCount;
    }
    if (response.equippedRabbit)
        UserData::UpdateEquippedRabbit(*response.equippedRabbit);
    ZBPUserAppData::UnlockBuilderItems(response.purchasedBuilderItemIds);
}

} // namespace

Task<RequestResult<CreatePurchaseResponse>>
RemotePurchaseManager::CreatePurchase(const CreatePurchaseRequest& request, Component* requester,
                                      GenericCompletion<CreatePurchaseResponse> completion) {
    // Until the purchase is validated, buying the same product again continues this purchase.
    return SendRequestAsync<CreatePurchaseResponse>(AtStake(POSTRequest("/purchases"), WebRequest::Stake::FirstStep),
                                                    ToJson(request), requester, std::move(completion));
}

Task<RequestResult<ValidateResponse>> RemotePurchaseManager::Validate(const Purchase& purchase,
                                                                      const OrderedMap<JsonText>& validationData,
                                                                      Component* requester,
                                                                      GenericCompletion<ValidateResponse> completion) {
    constexpr int Timeout = 30;
    // Without validation data the body is an empty string, not the JSON of an empty map.
    auto result = co_await SendRequestAsync<ValidateResponse>(
        AtStake(PUTRequest("/purchases/" + Url::Escape(purchase.id) + "/validate", Timeout)),
        validationData.IsEmpty() ? "" : ToJson(validationData), requester);
    if (result.success)
        TakeOver(result.success->responseObject);
    // Must come after `TakeOver`, so that the completion sees the new inventory.
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<PurchaseUserItemResponse>>
RemotePurchaseManager::PurchaseUserItem(const std::string& inventoryItemId, const Price& price, Component* requester,
                                        GenericCompletion<PurchaseUserItemResponse> completion) {
    constexpr int Timeout = 60;
    auto result = co_await SendRequestAsync<PurchaseUserItemResponse>(
        AtStake(POSTRequest("/purchases/market", Timeout)), ToJson(PurchaseUserItemRequest{inventoryItemId, price}),
        requester);
    // Each part is optional and applied independently, so a response may bring a new count without
    // an inventory.
    if (result.success) {
        const PurchaseUserItemResponse& response = result.success->responseObject;
        if (response.inventory)
            UserData::UpdateInventory(*response.inventory);
        if (response.itemsCount)
            UserData::Current().itemsCount = *response.itemsCount;
        if (response.equippedRabbit)
            UserData::UpdateEquippedRabbit(*response.equippedRabbit);
    }
    Tell(completion, result);
    co_return result;
}

} // namespace warren
