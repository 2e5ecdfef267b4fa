/*
 * Shows a button while a hint is playing, and lets the confirm control press it. Update uses the
 * manager without a check, so Watch must come first.
 */
#include "app/gameplay/TakeOverButton.h"

#include "app/gameplay/PlayAids.h"
#include "play/GameplayControls.h"
#include "play/GameplayManager.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/keys/KeyBadge.h"

namespace warren {

void TakeOverButton::Watch(const GameplayManager& manager, PlayAids& aids) {
    _manager = &manager;
    auto& button = Child<Button>(*this, "button");
    button.onClick.AddForever([&aids] { aids.HintButtonPressed(); });
    KeyBadge::Of(button)->BindToPlayerAction({"Take Over", {Key::Return}});
}

void TakeOverButton::Update() {
    auto& button = Child<Button>(*this, "button");
    // Set before the test below, so that confirm can't click the button once the hint has ended.
    button.Owner().SetActive(_manager->hintModule.IsActive());
    if (button.IsActiveAndEnabled() && !_manager->IsPaused() &&
        _manager->GetComponent<GameplayControls>()->actionSet.confirm.WasPressed())
        button.Click();
}

} // namespace warren
