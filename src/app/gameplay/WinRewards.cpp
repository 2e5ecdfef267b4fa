/*
 * Fetches the quests and the level-up after a win, shows the news among the gains and claims the
 * rewards. Take does this in a fixed order: ask, show, wait for the gold to be celebrated, then
 * claim one after another. The news stays in _quests and _levelUp, so that ShowAgain can repeat it
 * without the backend; while no answer is known, ShowAgain starts Take instead. A visit isn't
 * claimed there: its quest id waits in _visit until ReceiveVisitor is called.
 */
#include "app/gameplay/WinRewards.h"

#include "app/gameplay/LevelQuests.h"
#include "app/gameplay/WinGains.h"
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

// Of those that have come to a further eighth of their way in this level: a long one is news only now and then.
const UserQuest* Nearest(const std::vector<UserQuest>& quests, const LevelQuests& here) {
    // The cast cuts down to whole eighths. From 0.30 to 0.40 goes from 2 to 3 and is news; from
    // 0.30 to 0.36 stays at 2 and isn't.
    const auto eighths = [](float progress) { return static_cast<int>(progress * 8); };
    const auto progress = [&](const UserQuest& quest) {
        const bool isOnHisWay = quest.state == UserQuest::State::Active && quest.type != UserQuest::ReachMinDistance;
        const float reached = QuestTexts::ProgressOf(quest);
        // Zero stands for a quest that isn't to be shown, so the largest value has to be above
        // zero to count.
        return isOnHisWay && eighths(reached) > eighths(here.ProgressBefore(quest)) ? reached : 0;
    };
    const auto nearest = std::ranges::max_element(quests, {}, progress);
    // The end check covers an empty list. The pointer leads into the given vector, so it holds
    // only as long as that one stays unchanged.
    return nearest != quests.end() && progress(*nearest) > 0 ? &*nearest : nullptr;
}

void SetBadge(bool hasRewards) {
    LocalNotificationsManager::SetNotificationTypeEnabled(LocalNotificationType::QuestComplete, hasRewards);
}

} // namespace

Routine WinRewards::Take(Ref<WinGains> gains) {
    constexpr Seconds ToBeRead = 1;
    // Cleared first, so that ShowAgain asks again if this attempt ends without an answer.
    _isKnown = false;
    const auto* here = GetComponent<LevelQuests>();
    if (!here)
        co_return; // nobody is logged in
    auto& client = AppOf(*this).Client<RemoteUserQuestManager>();
    const auto answer = co_await InTimeOrNot(client, client.GetUserQuests({}));
    if (!answer.success || !gains)
        co_return;
    // A copy that can be changed: claimed rewards are marked in it below, so that HasRewards()
    // tells what is still open.
    GetUserQuestsResponse quests = answer.success->responseObject;
    SetBadge(false); // he gets them here
    _isKnown = true;
    _quests = Done(quests.userQuests, *here);
    _levelUp = quests.levelUpInfo;
    const UserQuest* nearest = _quests.empty() && !_levelUp ? Nearest(quests.userQuests, *here) : nullptr;
    // Only reached if nothing was completed and no level gained. The quest goes into the same list
    // as the completed ones, so ShowAgain shows it too.
    if (nearest)
        _quests.emplace_back(*nearest, here->ProgressBefore(*nearest));
    Show(*gains);
    // Also ends when the gains are gone. The claims go on even then, as nothing below uses them.
    while (gains && !gains->HasCelebrated())
        co_await NextFrame();

    for (UserQuest& quest : quests.userQuests) {
        // A quest whose claim fails keeps its state, so it still counts as completed when the
        // badge is set below.
        if (!IsGivenHere(quest) || !co_await Claim(quest))
            continue;
        quest.state = UserQuest::State::Claimed;
        co_await ToBeRead;
    }
    if (quests.levelUpInfo && co_await Claim(*quests.levelUpInfo)) {
        quests.levelUpInfo.reset();
        co_await ToBeRead;
    }
    SetBadge(quests.HasRewards());

    const auto visit = std::ranges::find_if(quests.userQuests, [](const UserQuest& quest) {
        return quest.state == UserQuest::State::Completed && quest.reward.itemClass == ItemClass::Encounter;
    });
    if (visit != quests.userQuests.end()) {
        _visit = visit->id;
        // Marked as claimed in this copy only, to learn whether anything else is waiting. The
        // badge above was set with the visit still open; ReceiveVisitor sets it again with this
        // result.
        visit->state = UserQuest::State::Claimed;
        _hasOtherRewards = quests.HasRewards();
    }
}

void WinRewards::ShowAgain(WinGains& gains) {
    if (_isKnown)
        Show(gains);
    else
        StartRoutine(Take(&gains));
}

void WinRewards::Show(WinGains& gains) const {
    for (const auto& [quest, before] : _quests)
        gains.ShowQuest(quest, before);
    if (_levelUp)
        gains.ShowLevelUp(*_levelUp);
}

// All rewards of the level-up go into one request, so they count as claimed together or not at
// all.
Task<bool> WinRewards::Claim(LevelUpInfo levelUp) {
    std::vector<std::string> ids;
    for (const InventoryRewards::Reward& reward : levelUp.rewards)
        ids.push_back(reward.inventoryItem->id);
    auto& client = AppOf(*this).Client<ZBPRemoteInventoryManager>();
    co_return (co_await InTimeOrNot(client, client.ClaimBatch(ids, nullptr))).success.has_value();
}

// A rabbit or ring comes out of its present before the player's eyes, where he has time for it. A visitor waits until
// he comes.
bool WinRewards::IsGivenHere(const UserQuest& quest) const {
    return quest.state == UserQuest::State::Completed && !ItemClass::IsItemItemClass(quest.reward.itemClass) &&
           quest.reward.itemClass != ItemClass::Encounter;
}

// What has waited since an earlier win is no news.
std::vector<WinRewards::QuestNews> WinRewards::Done(const std::vector<UserQuest>& quests,
                                                    const LevelQuests& here) const {
    std::vector<QuestNews> done;
    for (const UserQuest& quest : quests) {
        const float before = here.ProgressBefore(quest);
        // What is claimed here is listed even if it was completed earlier, since he gets it now.
        // Anything else that is completed, an item or a visit, has to have been short of 1 before
        // this round.
        if (IsGivenHere(quest) || (quest.state == UserQuest::State::Completed && before < 1))
            done.emplace_back(quest, before);
    }
    return done;
}

// Takes the quest by value, so that the coroutine has its own copy however long the answer takes.
Task<bool> WinRewards::Claim(UserQuest quest) {
    auto& client = AppOf(*this).Client<RemoteUserQuestManager>();
    co_return (co_await InTimeOrNot(client, client.ClaimReward({quest.id}, {}))).success.has_value();
}

Task<std::optional<Encounter>> WinRewards::ReceiveVisitor() {
    if (_visit.empty())
        co_return std::nullopt;
    auto& client = AppOf(*this).Client<RemoteUserQuestManager>();
    // The id is taken out before the request, so HasVisitor() turns false at once, and a second
    // call returns nothing instead of claiming twice.
    const auto answer = co_await InTimeOrNot(client, client.ClaimReward({std::exchange(_visit, {})}, {}));
    if (!answer.success)
        co_return std::nullopt;
    SetBadge(_hasOtherRewards);
    co_return answer.success->responseObject.encounter;
}

} // namespace warren
