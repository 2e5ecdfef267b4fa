/*
 * Requests levels to play, build, publish or inspect. Kingdom play also needs the progress of the
 * level's pack, so those methods combine two requests and make the pack current in KingdomContext
 * only when both have succeeded or a shipped level has stepped in. Publishing and unpublishing
 * share one path that stores the new number of published levels and announces it. The remaining
 * methods mostly build a path and pass the completion on.
 */
#include "backend/kingdom/ZBPRemoteLevelManager.h"

#include "backend/MergeResponseInto.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "backend/kingdom/ShippedLevels.h"
#include "backend/records/UserData.h"
#include "engine/SceneObject.h"

#include <cctype>

namespace warren {

namespace {

// Removes invalid characters from a token, which may have been typed or come from a link.
std::string LettersAndDigits(std::string_view word) {
    std::string plain(word);
    // The parameter is an unsigned char because isalnum is undefined for negative values, which a
    // plain char can have outside ASCII. For example, "ab-12/x" becomes "ab12x".
    std::erase_if(plain, [](unsigned char c) { return !std::isalnum(c); });
    return plain;
}

} // namespace

// Finds the pack through KingdomContext, fetches progress and level, and falls back to a shipped
// level if the backend is late or out of reach.
Task<RequestResult<PlayLevelResponse>>
ZBPRemoteLevelManager::PlayKingdomLevel(std::string levelId, Component* requester,
                                        GenericCompletion<PlayLevelResponse> completion) {
    const std::string packId = KingdomContext::Instance().GetLevelPackIdForLevelId(levelId);
    auto result = co_await ShippedLevels::InPlaceOf(*this, FetchKingdomLevel(packId, levelId, requester), levelId);
    // A shipped level counts as success too, so the pack is also entered when the player is
    // offline. The completion runs afterwards and can rely on the current pack.
    if (result.success)
        KingdomContext::Instance().EnterLevelPack(packId);
    Tell(completion, result);
    co_return result;
}

// Fetches the pack's progress before the level, and doesn't request the level if that fails.
Task<RequestResult<PlayLevelResponse>> ZBPRemoteLevelManager::FetchKingdomLevel(std::string packId, std::string levelId,
                                                                                Component* requester) {
    // The requester may be destroyed during the wait. The raw pointer wouldn't show that, but this
    // reference becomes null.
    const Ref<Component> asking = requester;
    auto progress = co_await GetComponent<RemoteLevelPackManager>()->GetKingdomLevelPackProgress(packId, requester);
    // A null requester from the start is allowed and doesn't stop the second request. If the
    // requester has vanished although the progress arrived, the result holds neither a success nor
    // a failure, and callers must expect that.
    if (!progress.success || (requester && !asking))
        co_return {.failure = std::move(progress.failure)};
    co_return co_await SendRequestAsync<PlayLevelResponse>(GETRequest(LevelPath(levelId) + "/kingdomPlay"), requester);
}

// The order is the reverse of FetchKingdomLevel: only the answer tells which level it is, and so
// which pack's progress to fetch. For the same reason there is no shipped level to fall back on,
// as its id isn't known beforehand.
Task<RequestResult<PlayLevelResponse>>
ZBPRemoteLevelManager::ResumeKingdomPlay(Component* requester, GenericCompletion<PlayLevelResponse> completion) {
    auto result = co_await SendRequestAsync<PlayLevelResponse>(GETRequest("/levels/resumeKingdomPlay"), requester);
    if (result.success) {
        const std::string packId =
            KingdomContext::Instance().GetLevelPackIdForLevelId(result.success->responseObject.level.id);
        auto progress = co_await GetComponent<RemoteLevelPackManager>()->GetKingdomLevelPackProgress(packId, requester);
        // If the progress can't be loaded, the level that has already arrived is discarded and the
        // caller gets the failure of the progress. Otherwise the player could enter a level whose
        // pack isn't current.
        if (progress.success)
            KingdomContext::Instance().EnterLevelPack(packId);
        else
            result = {.failure = std::move(progress.failure)};
    }
    Tell(completion, result);
    co_return result;
}

// Remembers the filter for the next time, then asks for a level that matches it.
Task<RequestResult<CommunityPlayLevelResponse>>
ZBPRemoteLevelManager::PlayCommunityLevel(std::string_view filter, Component* requester,
                                          GenericCompletion<CommunityPlayLevelResponse> completion) {
    std::string path = "/levels/communityPlay";
    if (!filter.empty()) {
        // The filter is stored as given, while the request contains only its letters and digits:
        // "new-1" is remembered, and "?filter=new1" is sent. An empty filter leaves the remembered
        // one alone.
        ZBPUserAppData::Current().lastCommunityPlayFilter = filter;
        path += "?filter=" + LettersAndDigits(filter);
    }
    return SendRequestAsync<CommunityPlayLevelResponse>(AtStake(GETRequest(path), WebRequest::Stake::Gift), requester,
                                                        std::move(completion));
}

Task<RequestResult<PlayLevelResponse>>
ZBPRemoteLevelManager::PlaySharedLevel(std::string_view sharingToken, Component* requester,
                                       GenericCompletion<PlayLevelResponse> completion) {
    // Stripping the token also removes slashes and question marks, so it stays a single part of
    // the path.
    return SendRequestAsync<PlayLevelResponse>(
        AtStake(GETRequest("/levels/shared/" + LettersAndDigits(sharingToken)), WebRequest::Stake::Gift), requester,
        std::move(completion));
}

// Sends no parameters, so the choice of levels is up to the backend.
Task<RequestResult<GetRecentlyPlayedResponse>>
ZBPRemoteLevelManager::GetRecentlyPlayed(Component* requester,
                                         GenericCompletion<GetRecentlyPlayedResponse> completion) {
    return SendRequestAsync<GetRecentlyPlayedResponse>(GETRequest("/levels/recentlyPlayed"), requester,
                                                       std::move(completion));
}

// Passes no member names to ToJson, unlike PublishLevel, which limits the body to the content
// members. MergeResponseInto gets the same level that is sent.
Task<RequestResult<Level>> ZBPRemoteLevelManager::CreateLevel(const Level& level, Component* requester,
                                                              GenericCompletion<Level> completion) {
    return SendRequestAsync<Level>(AtStake(POSTRequest("/levels/v2"), WebRequest::Stake::Gift),
                                   ToJson(ModifyLevelRequest{{ToJson(level)}}), requester, MergeResponseInto(level),
                                   std::move(completion));
}

Task<RequestResult<Level>> ZBPRemoteLevelManager::ResumeBuildLevel(Component* requester,
                                                                   GenericCompletion<Level> completion) {
    return SendRequestAsync<Level>(GETRequest("/levels/resumeBuild"), requester, std::move(completion));
}

Task<RequestResult<bool>> ZBPRemoteLevelManager::DeleteLevel(std::string_view levelId, Component* requester,
                                                             GenericCompletion<bool> completion) {
    return SendRequestAsync<bool>(DELETERequest(LevelPath(levelId)), requester, std::move(completion));
}

// The level's id goes into the path and its content members into the body. The InPlaceOf used here
// works on a request and the hashes of the replaced content, and has nothing to do with
// ShippedLevels.
Task<RequestResult<UpdateLevelResponse>>
ZBPRemoteLevelManager::PublishLevel(const Level& level, Component* requester,
                                    GenericCompletion<UpdateLevelResponse> completion, const ContentHashes& replaced) {
    return ChangePublished(InPlaceOf(replaced, PUTRequest(LevelPath(level.id) + "/publish")),
                           ModifyLevelBody(level, LevelContentPropertyNames()), requester, std::move(completion));
}

// The body is empty, because the id in the path is all that is needed to withdraw a level.
Task<RequestResult<UpdateLevelResponse>>
ZBPRemoteLevelManager::UnpublishLevel(const Level& level, Component* requester,
                                      GenericCompletion<UpdateLevelResponse> completion) {
    return ChangePublished(PUTRequest(LevelPath(level.id) + "/unpublish"), {}, requester, std::move(completion));
}

// Takes the request and the body by value, because the coroutine may still need them after
// PublishLevel or UnpublishLevel has returned.
Task<RequestResult<UpdateLevelResponse>>
ZBPRemoteLevelManager::ChangePublished(WebRequest request, std::string body, Component* requester,
                                       GenericCompletion<UpdateLevelResponse> completion) {
    auto result = co_await SendRequestAsync<UpdateLevelResponse>(std::move(request), std::move(body), requester);
    // The count comes from the answer rather than from adding or subtracting one. It is set before
    // the completion runs, and keeps its value after a failure.
    if (result.success)
        SetPublishedLevelsCount(result.success->responseObject.publishedLevelsCount);
    Tell(completion, result);
    co_return result;
}

// Stores the count before raising the event, so that listeners who read ZBPUserAppData find the
// new value. The event is raised even if the count is the same as before.
void ZBPRemoteLevelManager::SetPublishedLevelsCount(int32_t count) const {
    ZBPUserAppData::Current().publishedLevelsCount = count;
    onPublishedLevelsCountChanged.Raise(count);
}

Task<RequestResult<GetWorkshopPageContentResponse>>
ZBPRemoteLevelManager::GetWorkshopPageContent(Component* requester,
                                              GenericCompletion<GetWorkshopPageContentResponse> completion) {
    return SendRequestAsync<GetWorkshopPageContentResponse>(GETRequest("/levels/workshopPageContent"), requester,
                                                            std::move(completion));
}

Task<RequestResult<OrderedMap<BuilderLevelIndex>>>
ZBPRemoteLevelManager::GetPublishedBuilderLevelIndex(std::string_view ownerId, Component* requester,
                                                     GenericCompletion<OrderedMap<BuilderLevelIndex>> completion) {
    // The owner's id is escaped rather than stripped like a sharing token, since dropping
    // characters would turn it into a different id.
    return SendRequestAsync<OrderedMap<BuilderLevelIndex>>(
        GETRequest("/levels/builder/" + Url::Escape(ownerId) + "/published"), requester, std::move(completion));
}

Task<RequestResult<LevelStats>> ZBPRemoteLevelManager::GetLevelStats(std::string_view levelId, Component* requester,
                                                                     GenericCompletion<LevelStats> completion) {
    return SendRequestAsync<LevelStats>(GETRequest(LevelPath(levelId) + "/stats"), requester, std::move(completion));
}

// Takes no level id: the backend picks the level.
Task<RequestResult<Level>> ZBPRemoteLevelManager::GetLevelToMigrate(Component* requester,
                                                                    GenericCompletion<Level> completion) {
    return SendRequestAsync<Level>(GETRequest("/levels/levelToMigrate"), requester, std::move(completion));
}

} // namespace warren
