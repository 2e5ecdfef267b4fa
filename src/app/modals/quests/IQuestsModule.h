#pragma once

#include <string>

namespace warren {

class QuestCell;
struct UserQuest;

// A component of the scene that adds something of its own to the quests modal.
class IQuestsModule {
public:
    virtual ~IQuestsModule() = default;

    // After the cell shows the quest.
    virtual void OnQuestCellConfigured(QuestCell& cell, const UserQuest& quest) = 0;
    // What a claim tells the backend besides.
    virtual std::string GetUserQuestsRequestQueryString() const = 0;
};

} // namespace warren
