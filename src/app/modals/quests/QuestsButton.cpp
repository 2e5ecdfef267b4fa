#include "app/modals/quests/QuestsButton.h"

#include "app/modals/quests/QuestsModal.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/records/User.h"
#include "backend/social/LocalNotificationsManager.h"
#include "shell/App.h"
#include "shell/LevelWays.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicExtensions.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/ActivityView.h"

namespace warren {

void QuestsButton::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    _button = GetComponent<Button>();
    _badge = &Child<Element>(*this, "reward_waits").Owner();
    _button->onClick.AddForever([this] { StartRoutine(DisplayQuests()); });
}

// Whoever has just earned something looks at the level, not into the corner.
void QuestsButton::Update() {
    constexpr float Size = 1.5f;
    const bool isDue = LocalNotificationsManager::ShouldEnableNotificationBadge(LocalNotificationType::QuestComplete);
    if (isDue == _badge->IsActive())
        return;
    _badge->SetActive(isDue);
    if (isDue)
        StartRoutine(GraphicExtensions::Pulsate(_badge, Size, 0.15f, 0.3f));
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

Routine QuestsButton::LookForRewards() {
    if (!User::IsLoggedIn())
        co_return;
    const auto result = co_await App::Instance()->Client<RemoteUserQuestManager>().GetUserQuests({});
    if (result.success)
        LocalNotificationsManager::SetNotificationTypeEnabled(LocalNotificationType::QuestComplete,
                                                              result.success->responseObject.HasRewards());
}

Routine QuestsButton::DisplayQuests() {
    if (_isOpening)
        co_return;
    _isOpening = true;
    const auto result = co_await App::Instance()->Client<RemoteUserQuestManager>().GetUserQuests({});
    _isOpening = false;
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    auto* scene = GetScene().Find<PulloutMenuScene>();
    if (!result.success || !scene || scene->IsPulloutMenuDisplayed() || scene->Modals().DisplayedModal())
        co_return;
    auto& modal = scene->Modals().Create<QuestsModal>("QuestsModal");
    modal.Configure(result.success->responseObject);
    modal.onRewardClaimed.AddForever([](const UserQuest&, const ClaimUserQuestRewardResponse& response) {
        if (response.encounter) // a reward of its own kind
            App::Instance()->Ways().VisitMarket(*response.encounter);
    });
    modal.onClaimLevelUpRewardPressed.AddForever(
        [this, scene](const LevelUpInfo& levelUp) { DisplayPresent(scene->Modals(), levelUp); });
    scene->Modals().DisplayModal(modal);
}

// In the place of the quests, which come back after it.
void QuestsButton::DisplayPresent(ModalDisplayer& modals, const LevelUpInfo& levelUp) {
    auto& modal = modals.Create<RewardModal>("RewardModal");
    modal.Configure(levelUp.rewards, [this] { StartRoutine(DisplayQuests()); });
    modal.SetCloseButtonEnabled(true);
    modals.DisplayModal(modal);
}

} // namespace warren
