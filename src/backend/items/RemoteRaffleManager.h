/*
 * Declares the request for the active raffle, whose result arrives through the task and an
 * optional completion.
 */
#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Raffle.h"

namespace warren {

class RemoteRaffleManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetActiveRaffleResponse>>
    GetActiveRaffle(Component* requester, GenericCompletion<GetActiveRaffleResponse> completion = {});
};

} // namespace warren
