/*
 * Searches players' items, one page at a time, by posting a filter to `/market/inventoryItems`.
 * `GetUserItems` builds a filter for one player and class, and passes it to `GetInventoryItems`,
 * which also merges the returned user infos into the shared ones. `GetMergeableUserItems` uses the
 * same filter but sends its own request and leaves the user infos alone.
 */
#include "backend/items/RemoteMarketManager.h"

#include <utility>

namespace warren {

namespace {

// Shared by both searches for one player, so that their pages have the same filter and order.
GetInventoryItemsRequest ItemsOfUser(const std::string& userId, const std::string& itemClass, int32_t page) {
    GetInventoryItemsRequest request;
    request.filter.userId = userId;
    request.filter.itemClass = {itemClass};
    request.sort = GetInventoryItemsRequest::Sort::RarityDesc;
    request.page = page;
    return request;
}

} // namespace

Task<RequestResult<GetInventoryItemsResponse>>
RemoteMarketManager::GetInventoryItems(const GetInventoryItemsRequest& request) {
    // `request` is read only to build the body. `GetUserItems` passes a local variable that is
    // gone once it returns, so `request` must not be read after the wait.
    auto result = co_await SendRequestAsync<GetInventoryItemsResponse>(POSTRequest("/market/inventoryItems"),
                                                                       ToJson(request), this);
    if (result.success)
        UserInfo::MergeUserInfo(result.success->responseObject.userInfoById);
    co_return result;
}

Task<RequestResult<GetInventoryItemsResponse>> RemoteMarketManager::GetUserItems(int32_t page,
                                                                                 const std::string& userId,
                                                                                 const std::string& itemClass,
                                                                                 std::optional<CurrencyType> currency) {
    GetInventoryItemsRequest request = ItemsOfUser(userId, itemClass, page);
    // Without a currency, the filter keeps its default.
    if (currency)
        request.filter.currency = {*currency};
    return GetInventoryItems(request);
}

Task<RequestResult<GetMergeableUserItemsResponse>>
RemoteMarketManager::GetMergeableUserItems(const std::string& userId, const std::string& itemClass, int32_t page,
                                           Component* requester,
                                           GenericCompletion<GetMergeableUserItemsResponse> completion) {
    return SendRequestAsync<GetMergeableUserItemsResponse>(POSTRequest("/market/inventoryItems?mergeable=true"),
                                                           ToJson(ItemsOfUser(userId, itemClass, page)), requester,
                                                           std::move(completion));
}

} // namespace warren
