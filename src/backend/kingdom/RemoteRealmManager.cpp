/*
 * Loads realm progress and realm lobbies, and keeps the current realm in KingdomContext in step
 * with them. PlayLobby goes through FetchLobby, which refreshes the progress before it asks for
 * the lobby and notices whether the realm has just been completed. ResumeLobbyPlay works the other
 * way round: the backend names the lobby, and the realm follows from it.
 */
#include "backend/kingdom/RemoteRealmManager.h"

#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/KingdomUpdates.h"
#include "backend/kingdom/ShippedLevels.h"

namespace warren {

namespace {

using ProgressStateExtensions::IsComplete;

// Marks the next realm as unlocked, so that the kingdom's lobby shows how that realm's wall opens.
void UnlockRealmAfter(std::string_view realmId) {
    KingdomContext& context = KingdomContext::Instance();
    // If no realm is opened, an earlier unlocked realm that the lobby hasn't shown yet stays
    // recorded.
    const std::string next = context.GetRealmIdOpenedBy(realmId);
    if (!next.empty())
        context.lastRealmIdUnlockedThisSession = next;
}

} // namespace

Task<RequestResult<GetRealmProgressResponse>>
RemoteRealmManager::GetRealmProgress(std::string_view realmId, Component* requester,
                                     GenericCompletion<GetRealmProgressResponse> completion) {
    const Ref<Component> asking = requester;
    auto result = co_await SendRequestAsync<GetRealmProgressResponse>(
        GETRequest("/realms/v2/" + Url::Escape(realmId) + "/progress"), requester);
    if (result.success) {
        KingdomContext::Instance().Store(result.success->responseObject);
        (void)co_await KingdomUpdates::CatchUp(*this, result.success->responseObject);
        // A request made without a requester carries on; one whose requester has vanished ends
        // with an empty result and no completion. The progress is stored in both cases.
        if (requester && !asking)
            co_return {}; // the requester is gone
    }
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<PlayLevelResponse>> RemoteRealmManager::PlayLobby(std::string realmId, Component* requester,
                                                                     GenericCompletion<PlayLevelResponse> completion) {
    KingdomContext& context = KingdomContext::Instance();
    const RealmIndex* realm = context.realmIndexById.Find(realmId);
    // The lobby's id is empty if the realm isn't in the reference data.
    const std::string lobbyId = realm ? realm->level : std::string();
    auto result = co_await ShippedLevels::InPlaceOf(*this, FetchLobby(realmId, requester), lobbyId);
    // Set only once a lobby is there to play, so a failed attempt leaves the player in the
    // previous realm.
    if (result.success)
        context.realmProgress = context.GetRealmProgress(realmId);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<PlayLevelResponse>> RemoteRealmManager::FetchLobby(std::string realmId, Component* requester) {
    KingdomContext& context = KingdomContext::Instance();
    // Unlocks the next realm only if this one has just been completed. Otherwise each visit would show again how the
    // next realm's wall opens.
    const bool wasIncomplete =
        context.realmProgressById.Find(realmId) && !IsComplete(context.GetRealmProgress(realmId)->progressState);
    // This request overwrites the stored progress, so the old state has to be read before it.
    // Without stored progress wasIncomplete is false, and the first visit to a realm that was
    // completed long ago unlocks nothing.
    RequestResult<GetRealmProgressResponse> progress = co_await GetRealmProgress(realmId, requester);
    // If the requester is gone, progress has no failure either, and the empty result is passed on.
    if (!progress.success)
        co_return {.failure = std::move(progress.failure)};
    // Reads the state again from the refreshed record. From incomplete to Completed unlocks the
    // next realm; from Completed to GoldCompleted doesn't, because wasIncomplete is false.
    if (wasIncomplete && IsComplete(context.GetRealmProgress(realmId)->progressState))
        UnlockRealmAfter(realmId);
    // The lobby is fetched without a requester, so that the player gets there even if the page is gone.
    co_return co_await SendRequestAsync<PlayLevelResponse>(GETRequest(ObjectPath(realmId) + "/lobbyPlay"), nullptr);
}

Task<RequestResult<PlayLevelResponse>>
RemoteRealmManager::ResumeLobbyPlay(Component* requester, GenericCompletion<PlayLevelResponse> completion) {
    KingdomContext& context = KingdomContext::Instance();
    auto result = co_await SendRequestAsync<PlayLevelResponse>(GETRequest("/realms/resumeLobbyPlay"), requester);
    if (result.success) {
        // The realm isn't known until the lobby has arrived, so its progress can only be requested
        // now. If that fails, the whole call fails, although the lobby was loaded. Unlike
        // FetchLobby, this path never marks a realm as unlocked.
        const std::string realmId = context.GetRealmIdForLevelId(result.success->responseObject.level.id);
        RequestResult<GetRealmProgressResponse> progress = co_await GetRealmProgress(realmId, requester);
        if (progress.success)
            context.realmProgress = context.GetRealmProgress(realmId);
        else
            result = {.failure = std::move(progress.failure)};
    }
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<LevelPack>> RemoteRealmManager::GenerateLevelPack(const Realm& realm) {
    return SendRequestAsync<LevelPack>(POSTRequest(ObjectPath(realm.id) + "/generateLevelPack"), nullptr);
}

} // namespace warren
