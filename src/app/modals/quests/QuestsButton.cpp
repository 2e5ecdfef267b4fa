#include "app/modals/quests/QuestsButton.h"

#include "app/modals/quests/QuestsModal.h"
#include "app/modals/quests/RewardWaitsBadge.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "shell/App.h"
#include "shell/LevelWays.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Button.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

namespace warren {

void QuestsButton::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    _button = GetComponent<Button>();
    Owner().AddComponent<RewardWaitsBadge>();
    _button->onClick.AddForever([this] { DisplayQuests(); });
}

// For the badge.
void QuestsButton::OnStart() {
    (void)AppOf(*this).Client<RemoteUserQuestManager>().GetUserQuests({});
}

void QuestsButton::OnActionSetCreated() {
    if (KeyBadge* badge = KeyBadge::Of(*this))
        badge->BindToPlayerAction(actionSet->displayQuests);
}

void QuestsButton::UpdateActions(QuestsButtonActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (TakeRelease(actions.displayQuests))
        _button->Click();
}

void QuestsButton::DisplayQuests() {
    if (!_opening.IsRunning())
        _opening = StartRoutine(FetchAndDisplay());
}

Routine QuestsButton::FetchAndDisplay() {
    const auto result = co_await AppOf(*this).Client<RemoteUserQuestManager>().GetUserQuests({});
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    auto* scene = GetScene().Find<PulloutMenuScene>();
    if (!result.success || !scene || scene->IsPulloutMenuDisplayed() || scene->Modals().DisplayedModal())
        co_return;
    auto& modal = scene->Modals().Create<QuestsModal>("QuestsModal");
    modal.Configure(result.success->responseObject);
    modal.onRewardClaimed.AddForever([this, scene](const UserQuest&, const ClaimUserQuestRewardResponse& response) {
        if (response.encounter) // a reward of its own kind
            AppOf(*this).Ways().VisitMarket(*response.encounter);
        else if (!response.eggRewards.empty())
            DisplayPresent(scene->Modals(), response.eggRewards);
    });
    modal.onClaimLevelUpRewardPressed.AddForever(
        [this, scene](const LevelUpInfo& levelUp) { DisplayPresent(scene->Modals(), levelUp.rewards); });
    scene->Modals().DisplayModal(modal);
}

// In the place of the quests, which come back after it.
void QuestsButton::DisplayPresent(ModalDisplayer& modals, const std::vector<InventoryRewards::Reward>& rewards) {
    auto& modal = modals.Create<RewardModal>("RewardModal");
    modal.Configure(rewards, [this] { DisplayQuests(); });
    modal.SetCloseButtonEnabled(true);
    modals.DisplayModal(modal);
}

} // namespace warren
