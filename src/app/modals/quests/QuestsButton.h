#pragma once

#include "backend/records/UserQuest.h"
#include "ui/keys/KeyListener.h"

#include <array>
#include <vector>

namespace warren {

class Button;
class ModalDisplayer;

struct QuestsButtonActionSet {
    PlayerAction displayQuests{"Display Quests", {Key::Q, ControllerControl::Action4}};
    std::array<PlayerAction*, 1> All() { return {&displayQuests}; }
};

// On the head-up display of a scene with a menu: leads to the quests, and shows when a reward waits there. Made from
// the template "quests_button".
class QuestsButton final : public KeyListener<QuestsButtonActionSet> {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnActionSetCreated() override;
    void UpdateActions(QuestsButtonActionSet& actions) override;
    void DisplayQuests();
    Routine FetchAndDisplay();
    void DisplayPresent(ModalDisplayer& modals, const std::vector<InventoryRewards::Reward>& rewards);

    Button* _button = nullptr;
    RoutineHandle _opening;
};

} // namespace warren
