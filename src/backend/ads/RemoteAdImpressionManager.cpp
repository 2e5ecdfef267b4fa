/*
 * Creates an impression on the backend and later marks it as complete, using the id in the
 * impression. The answer to the completion may carry a new inventory, which is applied to the
 * player's data before the result is returned.
 */
#include "backend/ads/RemoteAdImpressionManager.h"

#include "backend/records/UserData.h"

namespace warren {

Task<RequestResult<AdImpression>>
RemoteAdImpressionManager::CreateAdImpression(const CreateAdImpressionRequest& request, Component* requester) {
    return SendRequestAsync<AdImpression>(POSTRequest("/adImpressions"), ToJson(request), requester);
}

Task<RequestResult<InventoryRewards>> RemoteAdImpressionManager::CompleteAdImpression(const AdImpression& impression) {
    auto result = co_await SendRequestAsync<InventoryRewards>(
        PUTRequest("/adImpressions/v2/" + Url::Escape(impression.id) + "/complete"), ToJson(impression), nullptr);
    // A failed request, or an answer without an inventory, leaves the player's inventory as it is.
    if (result.success && result.success->responseObject.inventory)
        UserData::UpdateInventory(*result.success->responseObject.inventory);
    co_return result;
}

} // namespace warren
