/*
 * Fetches the active raffle with a single GET request, passes the completion on, and updates no
 * records itself.
 */
#include "backend/items/RemoteRaffleManager.h"

#include <utility>

namespace warren {

Task<RequestResult<GetActiveRaffleResponse>>
RemoteRaffleManager::GetActiveRaffle(Component* requester, GenericCompletion<GetActiveRaffleResponse> completion) {
    return SendRequestAsync<GetActiveRaffleResponse>(GETRequest("/raffles/active"), requester, std::move(completion));
}

} // namespace warren
