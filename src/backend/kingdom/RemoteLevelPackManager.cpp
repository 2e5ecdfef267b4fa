/*
 * Sends the requests for level packs: progress in a kingdom pack, progress in a builder's levels,
 * and the replacement of a level. Only the kingdom pack's progress is written to KingdomContext;
 * the other answers go straight to the caller.
 */
#include "backend/kingdom/RemoteLevelPackManager.h"

#include "backend/kingdom/KingdomContext.h"

namespace warren {

Task<RequestResult<GetKingdomLevelPackProgressResponse>>
RemoteLevelPackManager::GetKingdomLevelPackProgress(std::string_view packId, Component* requester,
                                                    GenericCompletion<GetKingdomLevelPackProgressResponse> completion) {
    auto result = co_await SendRequestAsync<GetKingdomLevelPackProgressResponse>(
        GETRequest("/levelPacks/v2/" + Url::Escape(packId) + "/progress"), requester);
    // After a failure the stored progress stays as it was, but the completion still gets the
    // result.
    if (result.success)
        KingdomContext::Instance().Store(result.success->responseObject.levelPackProgress);
    Tell(completion, result);
    co_return result;
}

Task<RequestResult<GetBuilderLevelPackProgressResponse>>
RemoteLevelPackManager::GetBuilderLevelPackProgress(std::string_view ownerId, Component* requester,
                                                    GenericCompletion<GetBuilderLevelPackProgressResponse> completion) {
    // Nothing has to happen between the answer and the completion, so SendRequestAsync gets the
    // completion directly.
    return SendRequestAsync<GetBuilderLevelPackProgressResponse>(
        GETRequest("/levelPacks/builder/" + Url::Escape(ownerId) + "/progress"), requester, std::move(completion));
}

Task<RequestResult<Level>> RemoteLevelPackManager::ReplaceLevel(const LevelPack& pack, const Level& level) {
    return SendRequestAsync<Level>(PUTRequest(ContainedItemPath(pack.id, level.id) + "/replace"), nullptr);
}

} // namespace warren
