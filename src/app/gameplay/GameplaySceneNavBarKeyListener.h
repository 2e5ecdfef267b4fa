#pragma once

#include "shell/levels/GameplaySceneNavBarActionSet.h"
#include "ui/Button.h"
#include "ui/keys/KeyListener.h"

namespace warren {

// The buttons beside the menu button, and the keys that press them. The template of the scene decides which of them
// exist.
class GameplaySceneNavBarKeyListener final : public KeyListener<GameplaySceneNavBarActionSet> {
public:
    // A button is null if the scene's template lacks it.
    Ref<Button> restartButton;
    Ref<Button> realmButton;
    Ref<Button> skipButton; // hidden until AllowSkip()
    Ref<Button> hintButton;
    Ref<Button> slowTimeButton; // if present, takes the controller button Action3 from the realm button
    Ref<Button> linkButton;
    Event<> onToggleInfo;

    void AllowSkip();

    void OnCreate() override;

private:
    bool CanSkip() const { return skipButton && skipButton->IsActiveAndEnabled(); }
    void OnActionSetCreated() override;
    void UpdateActions(GameplaySceneNavBarActionSet& actions) override;
};

} // namespace warren
