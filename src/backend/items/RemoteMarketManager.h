/*
 * Declares the paged searches over players' items. Two of them return just a task, and the search
 * for mergeable items also takes a requester and a completion.
 */
#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Market.h"

#include <optional>
#include <string>

namespace warren {

// Searches players' items, whether they are for sale or not.
class RemoteMarketManager final : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetInventoryItemsResponse>> GetInventoryItems(const GetInventoryItemsRequest& request);
    // Narrows the general search to one player and one class, and to one currency if given.
    Task<RequestResult<GetInventoryItemsResponse>> GetUserItems(int32_t page, const std::string& userId,
                                                                const std::string& itemClass,
                                                                std::optional<CurrencyType> currency = {});

    Task<RequestResult<GetMergeableUserItemsResponse>>
    GetMergeableUserItems(const std::string& userId, const std::string& itemClass, int32_t page, Component* requester,
                          GenericCompletion<GetMergeableUserItemsResponse> completion = {});
};

} // namespace warren
