/*
 * Connects keys and controller buttons to the navigation buttons of a gameplay HUD. OnCreate finds
 * the buttons by name, OnActionSetCreated adjusts the bindings to those that exist, and
 * UpdateActions turns input into clicks. Scenes attach their behaviour to the buttons, so a key
 * and a click take the same path.
 */
#include "app/gameplay/GameplaySceneNavBarKeyListener.h"

#include "core/TransformExtensions.h"
#include "ui/ButtonExtensions.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

#include <vector>

namespace warren {

namespace {

// Does nothing if the HUD lacks the button or the button has no badge.
void BindBadge(const Ref<Button>& button, const PlayerAction& action) {
    if (KeyBadge* badge = button ? KeyBadge::Of(*button) : nullptr)
        badge->BindToPlayerAction(action);
}

} // namespace

void GameplaySceneNavBarKeyListener::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    restartButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "restart"));
    realmButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "realm"));
    skipButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "skip"));
    hintButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "hint"));
    slowTimeButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "slow_time"));
    linkButton = ButtonExtensions::GetButton(TransformExtensions::FindRecursive(Owner(), "link"));
}

void GameplaySceneNavBarKeyListener::AllowSkip() {
    if (skipButton)
        skipButton->Owner().SetActive(true);
}

void GameplaySceneNavBarKeyListener::OnActionSetCreated() {
    BindBadge(restartButton, actionSet->restart);
    // Takes Action3 away from the realm action when there is a slow time button. This happens
    // before the badges are bound, so that they reflect the changed bindings.
    if (slowTimeButton)
        std::erase(actionSet->enterRealm.bindings, Binding(ControllerControl::Action3));
    if (!restartButton && realmButton) // while spectating there is nothing to restart, so Action2 skips
        actionSet->skip.bindings.emplace_back(ControllerControl::Action2);
    BindBadge(realmButton, actionSet->enterRealm);
    BindBadge(skipButton, actionSet->skip);
    BindBadge(hintButton, actionSet->useHint);
    BindBadge(slowTimeButton, actionSet->useSlowTime);
    BindBadge(linkButton, actionSet->copyLink);
}

// The branches form one chain, so at most one action runs per update, and restart comes first. A
// missing button lets the chain go on to the next action.
void GameplaySceneNavBarKeyListener::UpdateActions(GameplaySceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    if (restartButton && TakeRelease(actions.restart))
        restartButton->Click();
    else if (linkButton && TakePress(actions.copyLink))
        linkButton->Click();
    else if (TakePress(actions.toggleInfo))
        onToggleInfo.Raise();
    else if (realmButton && TakePress(actions.enterRealm))
        realmButton->Click();
    else if (CanSkip() && TakeRelease(actions.skip))
        skipButton->Click();
    else if (hintButton && TakeRelease(actions.useHint))
        hintButton->Click();
    else if (slowTimeButton && TakeRelease(actions.useSlowTime))
        slowTimeButton->Click();
}

} // namespace warren
