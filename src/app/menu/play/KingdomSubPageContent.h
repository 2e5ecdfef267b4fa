#pragma once

#include "app/menu/SubPageContent.h"
#include "backend/records/Progress.h"
#include "engine/Routine.h"
#include "ui/ScrollList.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace warren {

class PageLoader;

// Lists the realms of the kingdom. At most one is open, with its levels below it.
class KingdomSubPageContent final : public SubPageContent, private ScrollListDelegate {
public:
    std::string PageEventId() const override { return "KINGDOM"; }

    void OnCreate() override;
    void OnStart() override;

private:
    // A row of the list. It shows a realm, the name of a level pack, a level, or the present for completing a pack.
    struct CellData {
        std::string realmId;
        std::shared_ptr<LevelProgress> level = nullptr;
        bool isLocked = false;
        bool isLastInPack = false;
        bool isNext = false;
        std::string beginningPack = {}; // id of the pack, if the row shows its name
        std::string rewardingPack = {};
    };

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

    static std::string_view TemplateOf(const CellData& cell);
    void Fetch();
    void SetUpCellData();
    void AddLevels(const std::string& realmId);
    void MarkNextRealm();
    void MarkNextLevel();
    bool IsPlayingInKingdom() const;
    Routine FetchKingdomData();
    Routine FetchRealmProgress(std::string realmId);
    void ToggleRealm(const std::string& realmId);
    void SelectRealm(std::string realmId); // an empty id closes the open realm
    int GetLevelIndexToSelect() const;
    void BeginAtLevel(int row);
    void OnRealmPressed(const std::string& realmId);
    void OnClaimButtonPressed(const CellData& present);
    Routine OnLevelPressed(std::shared_ptr<LevelProgress> level);
    void OnEnterKingdomPressed();
    Routine EnterKingdom();
    bool StaysInLevel() const;
    void ShowNextLevel(const std::string& currentLevelId) const;
    void OnGoOnPressed();
    Routine GoOn();

    ScrollList* _list = nullptr;
    PageLoader* _loader = nullptr;
    std::vector<CellData> _cellData;
    std::string _selectedRealmId;
};

} // namespace warren
