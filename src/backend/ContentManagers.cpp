/*
 * Builds the backend requests for rewards and for the catalogue of builder items. Each method
 * picks a verb and a path, and hands the request to the inherited SendRequestAsync, which gives
 * the task that the caller awaits. Items are sent as their update JSON.
 */
#include "backend/ContentManagers.h"

#include "engine/OrderedMap.h"

namespace warren {

namespace {

constexpr int PublishTimeout = 30;

// The id is escaped so that its characters can't change the structure of the path.
std::string ItemPath(const BuilderItem& item) {
    return "/builderItems/" + Url::Escape(item.id);
}

// Extracts the id from the response to a creation. A response that can't be parsed and one without
// "id" both end in the same exception, so an empty id isn't invented.
std::string ReadId(const std::string& response) {
    const auto members = FromJson<OrderedMap<std::string>>(response);
    const std::string* id = members ? members->Find("id") : nullptr;
    if (!id)
        throw std::runtime_error("the new item has no id");
    return *id;
}

} // namespace

Task<RequestResult<bool>> RemoteRewardManager::RepublishAll() {
    return SendRequestAsync<bool>(PUTRequest(BasePath() + "/republishAll"), nullptr);
}

Task<RequestResult<std::vector<BuilderItem>>> RemoteBuilderItemManager::GetBuilderItems() {
    return SendRequestAsync<std::vector<BuilderItem>>(GETRequest("/builderItems"), nullptr);
}

Task<RequestResult<BuilderItem>> RemoteBuilderItemManager::GetBuilderItem(const BuilderItem& item) {
    return SendRequestAsync<BuilderItem>(GETRequest(ItemPath(item)), nullptr);
}

Task<RequestResult<std::string>> RemoteBuilderItemManager::CreateNewBuilderItem(const BuilderItem& item) {
    return SendRequestAsync<std::string>(POSTRequest("/builderItems"), ToUpdateJson(item), nullptr, ReadId, {});
}

Task<RequestResult<bool>> RemoteBuilderItemManager::UpdateBuilderItem(const BuilderItem& item,
                                                                      const ContentHashes& replaced) {
    // With hashes, the request gets an If-Match header, so it only replaces content that the
    // caller has seen. With an empty list it has no such condition.
    return SendRequestAsync<bool>(InPlaceOf(replaced, PUTRequest(ItemPath(item))), ToUpdateJson(item), nullptr);
}

Task<RequestResult<bool>> RemoteBuilderItemManager::PublishBuilderItems() {
    return SendRequestAsync<bool>(PUTRequest("/builderItems/publish", PublishTimeout), nullptr);
}

Task<RequestResult<bool>> RemoteBuilderItemManager::DeleteBuilderItem(const BuilderItem& item) {
    return SendRequestAsync<bool>(DELETERequest(ItemPath(item)), nullptr);
}

} // namespace warren
