#include "app/gameplay/WinRewards.h"

#include "app/gameplay/LevelQuests.h"
#include "app/gameplay/PackCard.h"
#include "app/modals/quests/QuestTexts.h"
#include "backend/InTime.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/social/LocalNotificationsManager.h"
#include "shell/App.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Of those that he has come nearer to in this level.
void ShowNearest(PackCard& card, const std::vector<UserQuest>& quests, const LevelQuests& here) {
    const auto progress = [&here](const UserQuest& quest) {
        const bool isOnHisWay = quest.state == UserQuest::State::Active && quest.type != UserQuest::ReachMinDistance;
        const float reached = QuestTexts::ProgressOf(quest);
        return isOnHisWay && reached > here.ProgressBefore(quest) ? reached : 0;
    };
    const auto nearest = std::ranges::max_element(quests, {}, progress);
    if (nearest != quests.end() && progress(*nearest) > 0)
        card.ShowQuest(*nearest, here.ProgressBefore(*nearest));
}

void SetBadge(bool hasRewards) {
    LocalNotificationsManager::SetNotificationTypeEnabled(LocalNotificationType::QuestComplete, hasRewards);
}

} // namespace

Routine WinRewards::Take(PackCard& card) {
    constexpr Seconds ToBeRead = 1;
    const auto* here = GetComponent<LevelQuests>();
    if (!here)
        co_return; // nobody is logged in
    auto& client = AppOf(*this).Client<RemoteUserQuestManager>();
    const auto answer = co_await InTimeOrNot(client, client.GetUserQuests({}));
    if (!answer.success)
        co_return;
    GetUserQuestsResponse quests = answer.success->responseObject;
    SetBadge(false); // he gets them here
    while (!card.HasCelebrated())
        co_await NextFrame();

    bool isAny = false;
    for (UserQuest& quest : quests.userQuests) { // first what he was promised
        if (quest.state != UserQuest::State::Completed || !co_await Claim(quest))
            continue;
        card.ShowQuest(quest, here->ProgressBefore(quest));
        quest.state = UserQuest::State::Claimed;
        isAny = true;
        co_await ToBeRead;
    }
    if (quests.levelUpInfo && co_await Claim(*quests.levelUpInfo)) {
        card.ShowLevelUp(*std::exchange(quests.levelUpInfo, std::nullopt));
        isAny = true;
        co_await ToBeRead;
    }
    SetBadge(quests.HasRewards());
    if (!isAny)
        ShowNearest(card, quests.userQuests, *here);
}

Task<bool> WinRewards::Claim(LevelUpInfo levelUp) {
    std::vector<std::string> ids;
    for (const InventoryRewards::Reward& reward : levelUp.rewards)
        ids.push_back(reward.inventoryItem->id);
    auto& client = AppOf(*this).Client<ZBPRemoteInventoryManager>();
    co_return (co_await InTimeOrNot(client, client.ClaimBatch(ids, nullptr))).success.has_value();
}

// A rabbit or ring comes out of its present before the player's eyes, where he has time for it.
Task<bool> WinRewards::Claim(UserQuest quest) {
    if (ItemClass::IsItemItemClass(quest.reward.itemClass))
        co_return false;
    if (quest.reward.itemClass == ItemClass::Encounter) {
        _visit = quest.id;
        co_return true;
    }
    auto& client = AppOf(*this).Client<RemoteUserQuestManager>();
    co_return (co_await InTimeOrNot(client, client.ClaimReward({quest.id}, {}))).success.has_value();
}

Task<std::optional<Encounter>> WinRewards::ReceiveVisitor() {
    if (_visit.empty())
        co_return std::nullopt;
    auto& client = AppOf(*this).Client<RemoteUserQuestManager>();
    const auto answer = co_await InTimeOrNot(client, client.ClaimReward({std::exchange(_visit, {})}, {}));
    co_return answer.success ? answer.success->responseObject.encounter : std::nullopt;
}

} // namespace warren
