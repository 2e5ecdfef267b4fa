/*
 * Fetches the quests in a routine, shows them in a modal, and decides what follows a claim.
 * Presents lead to a reward modal whose callback calls Quests::Display() again, so the quests come
 * back freshly fetched.
 */
#include "app/modals/quests/Quests.h"

#include "app/modals/quests/QuestsModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"

#include <vector>

namespace warren {

namespace {

// Shows the rewards in place of the quests, which return afterwards.
void DisplayPresent(PulloutMenuScene& scene, const std::vector<InventoryRewards::Reward>& rewards) {
    auto& modal = scene.Modals().Create<RewardModal>("RewardModal");
    modal.Configure(rewards, [&scene] { Quests::Display(scene); });
    modal.SetCloseButtonEnabled(true);
    scene.Modals().DisplayModal(modal);
}

Routine FetchAndDisplay(PulloutMenuScene& scene) {
    // Remembered before the wait, because the player can open or close the menu before the
    // response arrives. In that case, or if another modal is displayed by then, the quests are
    // dropped. A failure is still reported.
    const bool isInMenu = scene.IsPulloutMenuDisplayed();
    const auto result = co_await AppOf(scene).Client<RemoteUserQuestManager>().GetUserQuests({});
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    if (!result.success || scene.IsPulloutMenuDisplayed() != isInMenu || scene.Modals().DisplayedModal())
        co_return;
    auto& modal = scene.Modals().Create<QuestsModal>("QuestsModal");
    modal.Configure(result.success->responseObject);
    // The listeners refer to the scene, which must outlive the modal. An encounter takes
    // precedence: if the response also has egg rewards, only the market is visited.
    modal.onRewardClaimed.AddForever([&scene](const UserQuest&, const ClaimUserQuestRewardResponse& response) {
        if (response.encounter) // the reward is a visit to a market
            AppOf(scene).Navigator().VisitMarket(*response.encounter);
        else if (!response.eggRewards.empty())
            DisplayPresent(scene, response.eggRewards);
    });
    modal.onClaimLevelUpRewardPressed.AddForever(
        [&scene](const LevelUpInfo& levelUp) { DisplayPresent(scene, levelUp.rewards); });
    scene.Modals().DisplayModal(modal);
}

} // namespace

void Quests::Display(PulloutMenuScene& scene) {
    scene.StartRoutine(FetchAndDisplay(scene));
}

} // namespace warren
