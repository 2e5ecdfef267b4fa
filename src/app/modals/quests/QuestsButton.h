#pragma once

#include "shell/levels/GameplaySceneNavBarActionSet.h"
#include "ui/keys/KeyListener.h"

namespace warren {

class Button;

// A button on the HUD that opens the quests, and shows when a reward is waiting there. Made from the template
// "quests_button".
class QuestsButton final : public KeyListener<GameplaySceneNavBarActionSet> {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(GameplaySceneNavBarActionSet& actions) override;

    Button* _button = nullptr;
};

} // namespace warren
