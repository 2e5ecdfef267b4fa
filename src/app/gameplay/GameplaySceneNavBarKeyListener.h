#pragma once

#include "shell/levels/GameplaySceneNavBarActionSet.h"
#include "ui/Button.h"
#include "ui/keys/KeyListener.h"

namespace warren {

// The buttons beside that of the menu, and the keys that press them. Which of them there are, the template of the
// scene says.
class GameplaySceneNavBarKeyListener final : public KeyListener<GameplaySceneNavBarActionSet> {
public:
    // Null when the scene has none.
    Ref<Button> restartButton;
    Ref<Button> realmButton;
    Ref<Button> skipButton; // unseen until it is allowed
    Ref<Button> hintButton;
    Ref<Button> slowTimeButton; // has the controller's button that the realm's has elsewhere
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
