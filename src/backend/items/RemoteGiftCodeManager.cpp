/*
 * Redeems a gift code and, if the request succeeds, applies the gift to the local player data.
 */
#include "backend/items/RemoteGiftCodeManager.h"

#include "backend/records/UserData.h"

namespace warren {

Task<RequestResult<RedeemCodeResponse>>
RemoteGiftCodeManager::Redeem(const std::string& token, Component* requester,
                              GenericCompletion<RedeemCodeResponse> completion) {
    auto result = co_await SendRequestAsync<RedeemCodeResponse>(AtStake(POSTRequest("/giftCodes/redeem")),
                                                                ToJson(RedeemCodeRequest{token}), requester);
    if (result.success) {
        const RedeemCodeResponse& gift = result.success->responseObject;
        // The inventory is optional: without it the stored one stays as it is, while the builder
        // items are passed on in either case.
        if (gift.inventory)
            UserData::UpdateInventory(*gift.inventory);
        ZBPUserAppData::UnlockBuilderItems(gift.builderItemIds);
    }
    Tell(completion, result);
    co_return result;
}

} // namespace warren
