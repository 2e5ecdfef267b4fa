#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Social.h"

#include <string_view>
#include <utility>

namespace warren {

// Finds players by a part of their names.
class RemoteSearchManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetSearchResultsResponse>>
    GetSearchResults(std::string_view searchTerm, Component* requester,
                     GenericCompletion<GetSearchResultsResponse> completion = {}) {
        return SendRequestAsync<GetSearchResultsResponse>(GETRequest("/search?q=" + Url::Escape(searchTerm)), requester,
                                                          std::move(completion));
    }
};

} // namespace warren
