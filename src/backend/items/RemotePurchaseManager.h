#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Market.h"
#include "engine/OrderedMap.h"

#include <string>

namespace warren {

// Buys. `UserData::Current()` knows what the player has then before the completion runs.
class RemotePurchaseManager final : public RemoteObjectManagerAsync {
public:
    // An offer of the game is bought in two steps: nothing is paid before the purchase is validated.
    Task<RequestResult<CreatePurchaseResponse>>
    CreatePurchase(const CreatePurchaseRequest& request, Component* requester,
                   GenericCompletion<CreatePurchaseResponse> completion = {});
    Task<RequestResult<ValidateResponse>> Validate(const Purchase& purchase, const OrderedMap<JsonText>& validationData,
                                                   Component* requester,
                                                   GenericCompletion<ValidateResponse> completion = {});

    // From another player.
    Task<RequestResult<PurchaseUserItemResponse>>
    PurchaseUserItem(const std::string& inventoryItemId, const Price& price, Component* requester,
                     GenericCompletion<PurchaseUserItemResponse> completion = {});
};

} // namespace warren
