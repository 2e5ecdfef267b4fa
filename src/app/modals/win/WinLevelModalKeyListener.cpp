/*
 * Turns key and controller presses into clicks on the controls of the WinLevelModal on the same
 * object, so that they take the same path as a click. The badges that show the keys are bound once
 * the action set exists.
 */
#include "app/modals/win/WinLevelModalKeyListener.h"

#include "app/modals/win/WinLevelModal.h"
#include "core/Device.h"
#include "engine/Scene.h"
#include "shell/levels/KeyBindings.h"
#include "ui/Button.h"
#include "ui/Toggle.h"
#include "ui/keys/KeyBadge.h"

namespace warren {

WinLevelModalActionSet::WinLevelModalActionSet() {
    KeyBindings::ApplyTo(copyLink);
}

void WinLevelModalKeyListener::OnActionSetCreated() {
    if (Device::IsMobile())
        return;
    const WinLevelModal& modal = *GetComponent<WinLevelModal>();
    // A control without a badge gives null and is skipped.
    if (KeyBadge* badge = KeyBadge::Of(modal.UpVoteToggle()))
        badge->BindToPlayerAction(actionSet->upVote);
    if (KeyBadge* badge = KeyBadge::Of(modal.DownVoteToggle()))
        badge->BindToPlayerAction(actionSet->downVote);
    if (KeyBadge* badge = KeyBadge::Of(modal.LinkButton()))
        badge->BindToPlayerAction(actionSet->copyLink);
}

void WinLevelModalKeyListener::UpdateActions(WinLevelModalActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // At first, D doesn't vote, because the player may still press it to hop to the right.
    constexpr float SecondsOfLastHops = 1;
    // Adds up unscaled time since listening began. The delay also holds for the left bumper, which
    // belongs to the same action as D.
    _secondsListened += GetScene().clock.unscaledDelta;
    const WinLevelModal& modal = *GetComponent<WinLevelModal>();
    // At most one action runs per update, and an up vote goes first.
    if (TakePress(actions.upVote))
        modal.UpVoteToggle().Click();
    else if (_secondsListened > SecondsOfLastHops && TakePress(actions.downVote))
        modal.DownVoteToggle().Click();
    else if (TakePress(actions.copyLink))
        modal.LinkButton().Click();
}

} // namespace warren
