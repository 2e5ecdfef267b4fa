#pragma once

#include <string>

namespace warren {

class QuestCell;
struct UserQuest;

// A component of the scene that adds something of its own to the quests modal.
class IQuestsModule {
public:
    virtual ~IQuestsModule() = default;

    // Called after the cell has been filled with the quest.
    virtual void OnQuestCellConfigured(QuestCell& cell, const UserQuest& quest) = 0;
    // The query string for requests that claim a reward.
    virtual std::string GetUserQuestsRequestQueryString() const = 0;
};

} // namespace warren
