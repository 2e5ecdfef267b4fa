/*
 * Lets player actions click the build and rename buttons and shows the bound keys on their badges.
 */
#include "workshop/publishing/ValidationNavBar.h"

#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

namespace warren {

void ValidationNavBar::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    buildButton = &Child<Button>(*this, "build");
}

// renameButton isn't set in OnCreate, so the owner must assign it before this runs.
void ValidationNavBar::OnActionSetCreated() {
    KeyBadge::Of(*buildButton)->BindToPlayerAction(actionSet->build);
    KeyBadge::Of(*renameButton)->BindToPlayerAction(actionSet->rename);
}

void ValidationNavBar::UpdateActions(ValidationSceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // Build goes first; if both are released together, only build is clicked.
    if (TakeRelease(actions.build))
        buildButton->Click();
    else if (TakeRelease(actions.rename))
        renameButton->Click();
}

} // namespace warren
