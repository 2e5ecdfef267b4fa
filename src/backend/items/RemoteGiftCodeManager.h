#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/GiftCode.h"

#include <string>

namespace warren {

class RemoteGiftCodeManager : public RemoteObjectManagerAsync {
public:
    // The current player has it before the completion runs.
    Task<RequestResult<RedeemCodeResponse>> Redeem(const std::string& token, Component* requester,
                                                   GenericCompletion<RedeemCodeResponse> completion = {});
};

} // namespace warren
