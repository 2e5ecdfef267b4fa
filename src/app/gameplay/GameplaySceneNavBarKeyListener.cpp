#include "app/gameplay/GameplaySceneNavBarKeyListener.h"

#include "core/TransformExtensions.h"
#include "ui/ButtonExtensions.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

namespace warren {

namespace {

void BindBadge(const Ref<Button>& button, const PlayerAction& action) {
    if (KeyBadge* badge = button ? KeyBadge::Of(*button) : nullptr)
        badge->BindToPlayerAction(action);
}

} // namespace

void GameplaySceneNavBarKeyListener::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    restartButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "restart"));
    realmButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "realm"));
}

void GameplaySceneNavBarKeyListener::OnActionSetCreated() {
    BindBadge(restartButton, actionSet->restart);
    BindBadge(realmButton, actionSet->enterRealm);
}

void GameplaySceneNavBarKeyListener::UpdateActions(GameplaySceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (restartButton && TakeRelease(actions.restart))
        restartButton->Click();
    else if (realmButton && TakePress(actions.enterRealm))
        realmButton->Click();
}

} // namespace warren
