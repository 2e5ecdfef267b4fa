#pragma once

#include "backend/records/UserQuest.h"
#include "ui/ScrollList.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <string>
#include <vector>

namespace warren {

class IQuestsModule;
class InventoryHeader;
class QuestCell;

// The player's quests. Rewards are claimed here, and fly into the purse above the list.
//
//     auto& modal = Modals().Create<QuestsModal>("QuestsModal");
//     modal.Configure(answer);
//     Modals().DisplayModal(modal);
class QuestsModal final : public Modal, public ScrollListDelegate {
public:
    // The response may contain an encounter or presents, which the listener must show.
    Event<const UserQuest&, const ClaimUserQuestRewardResponse&> onRewardClaimed;

    // The listener must show the rewards in a modal of their own.
    Event<const LevelUpInfo&> onClaimLevelUpRewardPressed;

    void Configure(const GetUserQuestsResponse& quests);

    void OnCreate() override;
    void OnStart() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    enum class Kind { Quest, RoyalHeader, SamplesHeader, NextQuest, NextRoyalQuest, Empty, LevelUp };
    struct Row {
        Kind kind;
        size_t quest = 0; // index in `_quests.userQuests`
    };

    Routine EndProgress();
    void FillLevelUp(const CellView& cell);
    void Preselect(Button& claim);
    void FitToRows();
    void AddCellItems();
    void AddQuests(bool areRoyal, bool areSamples);
    void AddNextQuest(Kind kind, const std::string& time);
    void SetAction(const char* term, std::function<void()> action);
    void OnSignUpPressed() const;
    Routine Claim(UserQuest quest, Vector2 place);
    bool ClaimHeldReward(const UserQuest& quest) const;
    void OnClaimed(const UserQuest& quest, Vector2 place, const ClaimUserQuestRewardResponse& response);

    GetUserQuestsResponse _quests;
    std::vector<Row> _rows;
    ScrollList* _list = nullptr;
    InventoryHeader* _purse = nullptr;
    IQuestsModule* _module = nullptr; // null in most scenes
    bool _animatesProgress = true;    // only while the modal opens
};

} // namespace warren
