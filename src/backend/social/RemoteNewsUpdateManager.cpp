/*
 * Fetches the news updates with one GET request, and hands the requester and the completion on to
 * the shared request code.
 */
#include "backend/social/RemoteNewsUpdateManager.h"

#include <utility>

namespace warren {

Task<RequestResult<GetNewsUpdatesResponse>>
RemoteNewsUpdateManager::GetNewsUpdates(Component* requester, GenericCompletion<GetNewsUpdatesResponse> completion) {
    return SendRequestAsync<GetNewsUpdatesResponse>(GETRequest("/newsUpdates"), requester, std::move(completion));
}

} // namespace warren
