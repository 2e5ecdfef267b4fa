#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Social.h"

#include <string_view>

namespace warren {

// Searches players by parts of their names.
class RemoteSearchManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetSearchResultsResponse>>
    GetSearchResults(std::string_view searchTerm, Component* requester,
                     GenericCompletion<GetSearchResultsResponse> completion = {});
};

} // namespace warren
