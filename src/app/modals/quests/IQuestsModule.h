#pragma once

#include <string>

namespace warren {

class QuestCell;
struct UserQuest;

// Implemented by a component of the scene that changes the cells and the requests of the quests modal.
class IQuestsModule {
public:
    virtual ~IQuestsModule() = default;

    // Called after the cell has been filled with the quest.
    virtual void OnQuestCellConfigured(QuestCell& cell, const UserQuest& quest) = 0;
    // The query string for requests that claim a reward.
    virtual std::string GetUserQuestsRequestQueryString() const = 0;
};

} // namespace warren
