/*
 * Compares a progress response with the reference data in KingdomContext and requests that data
 * again if the two differ. Both CatchUp overloads go through AskIfUnknown, which picks the
 * matching IsKnown check.
 */
#include "backend/kingdom/KingdomUpdates.h"

#include "backend/RemoteReferenceDataManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "engine/SceneObject.h"

#include <algorithm>
#include <string>
#include <vector>

namespace warren::KingdomUpdates {

namespace {

template<class Value> std::vector<std::string> KeysOf(const OrderedMap<Value>& map) {
    std::vector<std::string> keys;
    for (const auto& [key, value] : map)
        keys.push_back(key);
    return keys;
}

bool IsKnown(const GetKingdomProgressResponse& progress) {
    const KingdomContext& known = KingdomContext::Instance();
    // Comparing the key lists also compares their order: stored realms a, b differ from both a, b,
    // c and b, a in the response. A renamed realm counts as unknown, too.
    return KeysOf(progress.realmProgressById) == known.kingdomIndex.realms &&
           std::ranges::all_of(progress.realmProgressById, [&known](const auto& entry) {
               const RealmIndex* realm = known.realmIndexById.Find(entry.first);
               return realm && realm->name == entry.second.name;
           });
}

bool IsKnown(const GetRealmProgressResponse& progress) {
    const KingdomContext& known = KingdomContext::Instance();
    const RealmIndex* realm = known.realmIndexById.Find(progress.realmProgress.id);
    // The packs of the realm must match first, then the levels of each pack. Only ids are compared
    // here, not names.
    return realm && KeysOf(progress.levelPackProgressById) == realm->levelPacks &&
           std::ranges::all_of(progress.levelPackProgressById, [&known](const auto& entry) {
               const LevelPackIndex* pack = known.levelPackIndexById.Find(entry.first);
               return pack && KeysOf(entry.second.levelProgressById) == pack->levels;
           });
}

// Both parameters are references, so the caller must keep them alive until the task has finished.
// The result is false if nothing had to be loaded, if there is no RemoteReferenceDataManager, or
// if loading failed.
template<class Response> Task<bool> AskIfUnknown(const Component& client, const Response& progress) {
    auto* referenceData = IsKnown(progress) ? nullptr : client.GetComponent<RemoteReferenceDataManager>();
    co_return referenceData && (co_await referenceData->GetReferenceData(nullptr)).success;
}

} // namespace

Task<bool> CatchUp(const Component& client, const GetKingdomProgressResponse& progress) {
    return AskIfUnknown(client, progress);
}

Task<bool> CatchUp(const Component& client, const GetRealmProgressResponse& progress) {
    return AskIfUnknown(client, progress);
}

} // namespace warren::KingdomUpdates
