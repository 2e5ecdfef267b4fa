#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Market.h"
#include "engine/OrderedMap.h"

#include <string>

namespace warren {

// Carries out purchases. `UserData::Current()` is updated before the completion runs.
class RemotePurchaseManager final : public RemoteObjectManagerAsync {
public:
    // Products of the game are bought in two steps. The player pays only when the purchase is validated.
    Task<RequestResult<CreatePurchaseResponse>>
    CreatePurchase(const CreatePurchaseRequest& request, Component* requester,
                   GenericCompletion<CreatePurchaseResponse> completion = {});
    Task<RequestResult<ValidateResponse>> Validate(const Purchase& purchase, const OrderedMap<JsonText>& validationData,
                                                   Component* requester,
                                                   GenericCompletion<ValidateResponse> completion = {});

    // Buys an item from another player.
    Task<RequestResult<PurchaseUserItemResponse>>
    PurchaseUserItem(const std::string& inventoryItemId, const Price& price, Component* requester,
                     GenericCompletion<PurchaseUserItemResponse> completion = {});
};

} // namespace warren
