/*
 * Opens the quests on a click or on the release of the player's key for them. Both ways go through
 * the button's click event, so the handler added in OnCreate() serves both.
 */
#include "app/modals/quests/QuestsButton.h"

#include "app/modals/quests/Quests.h"
#include "app/modals/quests/RewardWaitsBadge.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "shell/App.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Button.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

namespace warren {

void QuestsButton::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    _button = GetComponent<Button>();
    Owner().AddComponent<RewardWaitsBadge>();
    _button->onClick.AddForever([this] { Quests::Display(*GetScene().Find<PulloutMenuScene>()); });
}

// Fetches the quests, which updates the badge.
void QuestsButton::OnStart() {
    (void)AppOf(*this).Client<RemoteUserQuestManager>().GetUserQuests({});
}

void QuestsButton::OnActionSetCreated() {
    // The key badge is optional, so a button without one skips the binding.
    if (KeyBadge* badge = KeyBadge::Of(*this))
        badge->BindToPlayerAction(actionSet->displayQuests);
}

void QuestsButton::UpdateActions(GameplaySceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // Clicks the button instead of calling Quests::Display(), so that other click listeners run
    // too.
    if (TakeRelease(actions.displayQuests))
        _button->Click();
}

} // namespace warren
