#include "backend/RemoteReferenceDataManager.h"

#include "backend/items/RemoteItemManager.h"
#include "level/LocalBuilderItemManager.h"

namespace warren {

namespace {

void CacheBuilderItems(const ReferenceData& data) {
    LocalBuilderItemManager::CacheBuilderGroupByName(data.builderGroupByName);
    LocalBuilderItemManager::CacheBuilderItemByName(data.builderItemByName);
}

} // namespace

Task<RequestResult<ZBPReferenceData>>
RemoteReferenceDataManager::GetReferenceData(Component* requester, GenericCompletion<ZBPReferenceData> completion) {
    RequestResult<ZBPReferenceData> result = co_await Fetch(ReferenceDataPath, requester);
    if (result.success)
        OnReferenceDataSuccessResponse(result.success->responseObject);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<ZBPReferenceData>>
RemoteReferenceDataManager::GetBuilderItemsTest(Component* requester, GenericCompletion<ZBPReferenceData> completion) {
    RequestResult<ZBPReferenceData> result = co_await Fetch(BuilderItemsTestPath, requester);
    if (result.success)
        CacheBuilderItems(result.success->responseObject);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<ZBPReferenceData>> RemoteReferenceDataManager::Fetch(std::string_view path, Component* requester) {
    RequestResult<ZBPReferenceData> result = co_await SendRequestAsync<ZBPReferenceData>(GETRequest(path), requester);
    // A game without any content would start, and then have nothing to show.
    if (result.success && AreFieldsEqual(result.success->responseObject, ZBPReferenceData()))
        co_return {.failure = RequestFailureInfo("Empty response")};
    co_return result;
}

void RemoteReferenceDataManager::OnReferenceDataSuccessResponse(const ZBPReferenceData& data) {
    CacheBuilderItems(data);
    RemoteItemManager::CacheItemById(data.itemById);
    encounterLevel = data.encounterLevel;
    raribleUrlFormat = data.raribleUrlFormat;
}

} // namespace warren
