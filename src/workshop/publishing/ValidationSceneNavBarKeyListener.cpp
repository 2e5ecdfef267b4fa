/*
 * Lets keys and controller controls press the bar's buttons through Click(). OnCreate finds only
 * the build button, so renameButton must be set before OnActionSetCreated, which uses both.
 */
#include "workshop/publishing/ValidationSceneNavBarKeyListener.h"

#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"

namespace warren {

void ValidationSceneNavBarKeyListener::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
    buildButton = &Child<Button>(*this, "build");
}

void ValidationSceneNavBarKeyListener::OnActionSetCreated() {
    KeyBadge::Of(*buildButton)->BindToPlayerAction(actionSet->build);
    KeyBadge::Of(*renameButton)->BindToPlayerAction(actionSet->rename);
}

void ValidationSceneNavBarKeyListener::UpdateActions(ValidationSceneNavBarActionSet& actions) {
    KeyListener::UpdateActions(actions);
    // If both actions are released in one update, only build is handled in it.
    if (TakeRelease(actions.build))
        buildButton->Click();
    else if (TakeRelease(actions.rename))
        renameButton->Click();
}

} // namespace warren
