#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/UserQuest.h"

#include <string_view>

namespace warren {

// Fetches the player's quests, and claims their rewards. The query string may be empty.
class RemoteUserQuestManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<GetUserQuestsResponse>> GetUserQuests(std::string_view queryString);

    // `UserData::Current()` has the reward before the completion runs.
    Task<RequestResult<ClaimUserQuestRewardResponse>>
    ClaimReward(const ClaimUserQuestRewardRequest& request, std::string_view queryString,
                GenericCompletion<ClaimUserQuestRewardResponse> completion = {});
};

} // namespace warren
