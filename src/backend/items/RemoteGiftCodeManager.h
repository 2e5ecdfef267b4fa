#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/GiftCode.h"

#include <string>

namespace warren {

class RemoteGiftCodeManager : public RemoteObjectManagerAsync {
public:
    // The gift is added to the current player before the completion runs.
    Task<RequestResult<RedeemCodeResponse>> Redeem(const std::string& token, Component* requester,
                                                   GenericCompletion<RedeemCodeResponse> completion = {});
};

} // namespace warren
