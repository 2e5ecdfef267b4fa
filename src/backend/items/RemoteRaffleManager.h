#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Raffle.h"

#include <utility>

namespace warren {

class RemoteRaffleManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetActiveRaffleResponse>>
    GetActiveRaffle(Component* requester, GenericCompletion<GetActiveRaffleResponse> completion = {}) {
        return SendRequestAsync<GetActiveRaffleResponse>(GETRequest("/raffles/active"), requester,
                                                         std::move(completion));
    }
};

} // namespace warren
