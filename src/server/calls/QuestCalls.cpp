#include "backend/records/UserQuest.h"
#include "server/Encounters.h"
#include "server/LevelUps.h"
#include "server/Players.h"
#include "server/Quests.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// With the first of the presents that wait for a player who has come further.
GetUserQuestsResponse WithLevelUp(const Call& call, GetUserQuestsResponse quests) {
    if (std::vector<LevelUpInfo> waiting = LevelUps::Waiting(call); !waiting.empty())
        quests.levelUpInfo = std::move(waiting.front());
    return quests;
}

GetUserQuestsResponse GetUserQuests(Call& call) {
    return WithLevelUp(call, Quests::OfPlayer(call));
}

// A client that got no answer asks again: the reward comes once.
ClaimUserQuestRewardResponse ClaimUserQuestReward(Call& call, const ClaimUserQuestRewardRequest& request) {
    GetUserQuestsResponse quests = Quests::OfPlayer(call);
    const auto quest = std::ranges::find(quests.userQuests, request.userQuestId, &UserQuest::id);
    if (quest == quests.userQuests.end() ||
        (quest->state != UserQuest::State::Completed && quest->state != UserQuest::State::Claimed))
        throw Refusal{400, "Errors/NOT_ALLOWED"};

    Player player = Players::Asking(call);
    ClaimUserQuestRewardResponse response;
    const bool isVisit = quest->reward.itemClass == ItemClass::Encounter;
    if (quest->state == UserQuest::State::Completed) {
        if (isVisit)
            response.encounter = Encounters::Begin(call, player);
        else
            Players::Give(player, quest->reward.itemClass, quest->reward.quantity);
        Players::Save(call, player);
        quest->state = UserQuest::State::Claimed;
        Quests::Save(call, *quest);
    } else if (isVisit) {
        response.encounter = Encounters::Last(call, player);
    }
    response.inventory = player.data.inventory;
    response.itemsCount = player.data.itemsCount;
    static_cast<GetUserQuestsResponse&>(response) = WithLevelUp(call, std::move(quests));
    return response;
}

} // namespace

void AddQuestCalls(Router& router) {
    router.Add("GET /userQuests", Access::Player, GetUserQuests);
    router.Add("POST /userQuests/claimReward", Access::Player, ClaimUserQuestReward);
}

} // namespace warren
