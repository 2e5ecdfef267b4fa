/*
 * Requests the player's progress in the kingdom and the level that serves as its lobby. Progress
 * goes into KingdomContext first, then the reference data catches up, and only then does the
 * requester hear of it. The lobby can instead come from the bundled HTTP cache, where it is found
 * by the level id in the kingdom index.
 */
#include "backend/kingdom/RemoteKingdomManager.h"

#include "backend/HttpCache.h"
#include "backend/RemoteLevelManager.h"
#include "backend/ResponseTimeout.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/KingdomUpdates.h"
#include "level/LevelDefinition.h"

namespace warren {

std::optional<PlayLevelResponse> RemoteKingdomManager::ShippedLobby() {
    const std::optional<HttpCache> shipped = HttpCache::LoadBundledCache("data/http_cache");
    if (!shipped)
        return {};
    const std::string path = RemoteLevelManager::LevelPath(KingdomContext::Instance().kingdomIndex.level);
    const auto text = shipped->GetCachedResponseString(path);
    // A missing entry becomes a Failure, so that it ends in the same empty result as text that
    // can't be parsed.
    Result<Level> level = text ? FromJson<Level>(*text) : Failure{};
    if (!level)
        return {};
    PlayLevelResponse response;
    response.level = std::move(*level);
    return response;
}

Task<RequestResult<GetKingdomProgressResponse>>
RemoteKingdomManager::GetKingdomProgress(Component* requester,
                                         GenericCompletion<GetKingdomProgressResponse> completion) {
    // Tracks whether the requester still exists after the waits below. The raw pointer only tells
    // whether there was one at all.
    const Ref<Component> asking = requester;
    const std::string path = ObjectPath(KingdomContext::Instance().kingdomIndex.id) + "/progress";
    auto result = co_await SendRequestAsync<GetKingdomProgressResponse>(GETRequest(path), requester);
    if (result.success) {
        // Stored before the next wait, so the progress is kept even if the requester disappears
        // meanwhile. The outcome of CatchUp is ignored: a failed reload doesn't turn this request
        // into a failure.
        KingdomContext::Instance().Store(result.success->responseObject);
        (void)co_await KingdomUpdates::CatchUp(*this, result.success->responseObject);
        if (requester && !asking)
            co_return {}; // the requester is gone
    }
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<PlayLevelResponse>>
RemoteKingdomManager::PlayLobby(std::string_view kingdomId, Component* requester,
                                GenericCompletion<PlayLevelResponse> completion) {
    using Answer = RequestResult<PlayLevelResponse>;
    const std::string path = ObjectPath(kingdomId) + "/lobbyPlay";
    const auto shipped = [path]() -> std::optional<Answer> {
        constexpr int NotModified = 304;
        std::optional<PlayLevelResponse> lobby = ShippedLobby();
        if (!lobby)
            return {};
        return Answer{.success = RequestSuccessInfo<PlayLevelResponse>{{path, NotModified, {}}, std::move(*lobby)}};
    };
    Answer result =
        co_await WithFallback(*this, SendRequestAsync<PlayLevelResponse>(GETRequest(path), requester), shipped);
    const bool isReadable = result.success && result.success->responseObject.level.LoadLevelDefinition();
    // The shipped lobby also replaces an answer whose level definition can't be loaded. A
    // forbidden request keeps its failure, and so does a result with neither success nor failure.
    // If no lobby was shipped, the original result stays.
    if (result.success ? !isReadable : result.failure && !result.failure->IsForbidden())
        result = shipped().value_or(std::move(result));
    Tell(completion, result);
    co_return result;
}

} // namespace warren
