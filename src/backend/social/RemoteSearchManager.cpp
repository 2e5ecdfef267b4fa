/*
 * Asks the backend for players that match a search term, with one GET request.
 */
#include "backend/social/RemoteSearchManager.h"

#include <utility>

namespace warren {

Task<RequestResult<GetSearchResultsResponse>>
RemoteSearchManager::GetSearchResults(std::string_view searchTerm, Component* requester,
                                      GenericCompletion<GetSearchResultsResponse> completion) {
    // The term is escaped because characters such as & or # would otherwise cut the `q` parameter
    // short.
    return SendRequestAsync<GetSearchResultsResponse>(GETRequest("/search?q=" + Url::Escape(searchTerm)), requester,
                                                      std::move(completion));
}

} // namespace warren
