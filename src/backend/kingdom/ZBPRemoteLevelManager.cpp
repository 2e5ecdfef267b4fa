#include "backend/kingdom/ZBPRemoteLevelManager.h"

#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/RemoteLevelPackManager.h"
#include "engine/SceneObject.h"

namespace warren {

Task<RequestResult<PlayLevelResponse>>
ZBPRemoteLevelManager::PlayKingdomLevel(std::string levelId, Component* requester,
                                        GenericCompletion<PlayLevelResponse> completion) {
    KingdomContext& context = KingdomContext::Instance();
    const std::string packId = context.GetLevelPackIdForLevelId(levelId);
    auto progress = co_await GetComponent<RemoteLevelPackManager>()->GetKingdomLevelPackProgress(packId, requester);
    if (!progress.success) {
        RequestResult<PlayLevelResponse> result{.failure = std::move(progress.failure)};
        Tell(completion, result);
        co_return result;
    }
    context.levelPackProgress = context.GetLevelPackProgress(packId);
    const std::string realmId = context.GetRealmIdForLevelPackId(packId);
    if (!context.realmProgress || context.realmProgress->id != realmId)
        context.realmProgress = context.GetRealmProgress(realmId);
    co_return co_await SendRequestAsync<PlayLevelResponse>(GETRequest(LevelPath(levelId) + "/kingdomPlay"), requester,
                                                           std::move(completion));
}

Task<RequestResult<PlayLevelResponse>>
ZBPRemoteLevelManager::ResumeKingdomPlay(Component* requester, GenericCompletion<PlayLevelResponse> completion) {
    KingdomContext& context = KingdomContext::Instance();
    auto result = co_await SendRequestAsync<PlayLevelResponse>(GETRequest("/levels/resumeKingdomPlay"), requester);
    if (result.success) {
        const std::string packId = context.GetLevelPackIdForLevelId(result.success->responseObject.level.id);
        auto progress = co_await GetComponent<RemoteLevelPackManager>()->GetKingdomLevelPackProgress(packId, requester);
        if (progress.success)
            context.levelPackProgress = context.GetLevelPackProgress(packId);
        else
            result = {.failure = std::move(progress.failure)};
    }
    Tell(completion, result);
    co_return result;
}

} // namespace warren
