#include "backend/items/RemoteUserQuestManager.h"

#include "backend/items/RemoteInventoryManager.h"

#include <string>

namespace warren {

Task<RequestResult<GetUserQuestsResponse>> RemoteUserQuestManager::GetUserQuests(std::string_view queryString) {
    return SendRequestAsync<GetUserQuestsResponse>(GETRequest("/userQuests?" + std::string(queryString)), this);
}

Task<RequestResult<ClaimUserQuestRewardResponse>>
RemoteUserQuestManager::ClaimReward(const ClaimUserQuestRewardRequest& request, std::string_view queryString,
                                    GenericCompletion<ClaimUserQuestRewardResponse> completion) {
    auto result = co_await SendRequestAsync<ClaimUserQuestRewardResponse>(
        POSTRequest("/userQuests/claimReward?" + std::string(queryString)), ToJson(request), this);
    if (result.success)
        RemoteInventoryManager::OnItemsClaimed(result.success->responseObject);
    Tell(completion, result);
    co_return result;
}

} // namespace warren
