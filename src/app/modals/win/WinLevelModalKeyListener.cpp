#include "app/modals/win/WinLevelModalKeyListener.h"

#include "app/modals/win/WinLevelModal.h"
#include "core/Device.h"
#include "ui/Toggle.h"
#include "ui/keys/KeyBadge.h"

namespace warren {

void WinLevelModalKeyListener::OnActionSetCreated() {
    if (Device::IsMobile())
        return;
    const WinLevelModal& modal = *GetComponent<WinLevelModal>();
    if (KeyBadge* badge = KeyBadge::Of(modal.UpVoteToggle()))
        badge->BindToPlayerAction(actionSet->upVote);
    if (KeyBadge* badge = KeyBadge::Of(modal.DownVoteToggle()))
        badge->BindToPlayerAction(actionSet->downVote);
}

void WinLevelModalKeyListener::UpdateActions(WinLevelModalActionSet& actions) {
    KeyListener::UpdateActions(actions);
    const WinLevelModal& modal = *GetComponent<WinLevelModal>();
    if (TakePress(actions.upVote))
        modal.UpVoteToggle().Click();
    else if (TakePress(actions.downVote))
        modal.DownVoteToggle().Click();
}

} // namespace warren
