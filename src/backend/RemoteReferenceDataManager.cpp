/*
 * Fetches the reference data and hands its parts to the builder, the item manager and this
 * object's own fields. GetReferenceData takes the data from the backend and UseStoredReferenceData
 * from the HTTP cache, and both pass it on through OnReferenceDataSuccessResponse.
 * GetBuilderItemsTest replaces only the builder's objects and groups. Failed requests leave the
 * present data as it is.
 */
#include "backend/RemoteReferenceDataManager.h"

#include "backend/AppVersion.h"
#include "backend/HttpCache.h"
#include "backend/items/RemoteItemManager.h"
#include "level/LocalBuilderItemManager.h"

#include <set>

namespace warren {

namespace {

// Returns the builder's groups without deleted objects, and without objects that require a newer version of the game.
// The game still knows these objects, because levels may contain them.
OrderedMap<BuilderGroup> WithWhatCanBeChosen(const ReferenceData& data) {
    // Holds the ids that may be offered: in version 1.4 of the game, an object that needs 1.5 is
    // left out.
    std::set<std::string> choices;
    for (const auto& [name, item] : data.builderItemByName) {
        if (!IsOlderVersion(AppVersion(), item.minAppVersion))
            choices.insert(item.id);
    }
    OrderedMap<BuilderGroup> groups = data.builderGroupByName;
    if (data.builderItemByName.IsEmpty())
        return groups; // without new objects, the game keeps its present ones, and they may be in any group
    // Also drops ids without an object: if b was deleted, the group a, b, c becomes a, c. A group
    // that loses all its objects stays in the map, but empty.
    for (auto& [name, group] : groups)
        std::erase_if(group.builderItems, [&](const std::string& id) { return !choices.contains(id); });
    return groups;
}

void CacheBuilderItems(const ReferenceData& data) {
    LocalBuilderItemManager::CacheBuilderGroupByName(WithWhatCanBeChosen(data));
    LocalBuilderItemManager::CacheBuilderItemByName(data.builderItemByName);
}

} // namespace

Task<RequestResult<ZBPReferenceData>>
RemoteReferenceDataManager::GetReferenceData(Component* requester, GenericCompletion<ZBPReferenceData> completion) {
    RequestResult<ZBPReferenceData> result = co_await Fetch(ReferenceDataPath, requester);
    if (result.success)
        OnReferenceDataSuccessResponse(result.success->responseObject);
    // Runs after a failure too, so the completion has to check the result.
    Tell(completion, result);
    co_return result;
}

bool RemoteReferenceDataManager::UseStoredReferenceData() {
    const auto stored = HttpCache::Instance().GetCachedResponseString(ReferenceDataPath);
    // Stored text that can't be parsed counts as missing, so nothing is replaced and the caller
    // gets false.
    const Result<ZBPReferenceData> data = stored ? FromJson<ZBPReferenceData>(*stored) : Failure{};
    if (data)
        OnReferenceDataSuccessResponse(*data);
    return static_cast<bool>(data);
}

Task<RequestResult<ZBPReferenceData>>
RemoteReferenceDataManager::GetBuilderItemsTest(Component* requester, GenericCompletion<ZBPReferenceData> completion) {
    RequestResult<ZBPReferenceData> result = co_await Fetch(BuilderItemsTestPath, requester);
    // Bypasses OnReferenceDataSuccessResponse, so items and encounter levels keep their values and
    // overrides don't run.
    if (result.success)
        CacheBuilderItems(result.success->responseObject);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<ZBPReferenceData>> RemoteReferenceDataManager::BundleReferenceData() {
    // Must come first, because the request brings the HTTP cache up to date, and the bundle is
    // saved from its entries. The running game switches to the fetched data as well.
    RequestResult<ZBPReferenceData> result = co_await GetReferenceData(nullptr);
    if (result.success && !HttpCache::SaveEntriesToBundledCache("data/http_cache", {ReferenceDataPath}))
        co_return {.failure = RequestFailureInfo("Failed to update bundled reference data")};
    co_return result;
}

Task<RequestResult<ZBPReferenceData>> RemoteReferenceDataManager::Fetch(std::string_view path, Component* requester) {
    // An answer without any known members can still parse, and then equals a default record.
    RequestResult<ZBPReferenceData> result = co_await SendRequestAsync<ZBPReferenceData>(GETRequest(path), requester);
    // Treats an empty record as a failure, because the game would start without any content.
    if (result.success && AreFieldsEqual(result.success->responseObject, ZBPReferenceData()))
        co_return {.failure = RequestFailureInfo("Empty response")};
    co_return result;
}

void RemoteReferenceDataManager::OnReferenceDataSuccessResponse(const ZBPReferenceData& data) {
    CacheBuilderItems(data);
    RemoteItemManager::CacheItemById(data.itemById);
    // Assigned even if empty, so that encounters end when the new data has none.
    encounterLevel = data.encounterLevel;
    otherEncounterLevels = data.otherEncounterLevels;
    raribleUrlFormat = data.raribleUrlFormat;
}

} // namespace warren
