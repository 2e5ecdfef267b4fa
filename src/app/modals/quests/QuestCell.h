#pragma once

#include "backend/records/UserQuest.h"
#include "ui/ScrollList.h"

#include <functional>

namespace warren {

class Button;
class ProgressBar;

// A quest: how far the player has come, and once it is done, a button for the reward.
class QuestCell final : public CellView {
public:
    std::function<void(QuestCell&)> onClaimPressed;
    std::function<void(Button& claim)> onClaimShown; // called when the claim button appears

    // With `animatesProgress`, the bar fills from zero, and the claim button appears afterwards.
    void Configure(const UserQuest& quest, bool animatesProgress);
    const UserQuest& Quest() const { return _quest; }

    void OnCreate() override;

private:
    void ShowReward();
    void SetClaimable(bool isClaimable) const;
    Routine FillBar();
    Routine ShowVisitors();

    UserQuest _quest;
    Button* _claim = nullptr;
    ProgressBar* _bar = nullptr;
};

} // namespace warren
