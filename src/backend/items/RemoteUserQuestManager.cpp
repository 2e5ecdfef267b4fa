#include "backend/items/RemoteUserQuestManager.h"

#include "backend/items/RemoteInventoryManager.h"
#include "backend/records/User.h"
#include "backend/social/LocalNotificationsManager.h"

#include <string>

namespace warren {

// Fetches the quests. Updates whether the player is royal, and the badge for unclaimed rewards. The backend sends
// the time of the next royal quests only to royal players.
Task<RequestResult<GetUserQuestsResponse>> RemoteUserQuestManager::GetUserQuests(std::string_view queryString) {
    const std::string path = "/userQuests?" + std::string(queryString);
    auto result = co_await SendRequestAsync<GetUserQuestsResponse>(GETRequest(path), this);
    if (result.success) {
        const GetUserQuestsResponse& quests = result.success->responseObject;
        User::Current().SetRoyal(!quests.nextRoyalQuestAt.empty());
        LocalNotificationsManager::SetNotificationTypeEnabled(LocalNotificationType::QuestComplete,
                                                              quests.HasRewards());
    }
    co_return result;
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
