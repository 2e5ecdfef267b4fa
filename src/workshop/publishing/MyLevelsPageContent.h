/*
 * Declares a menu page that is both the data source of its list and the receiver of its cells'
 * button presses. The list asks for the number, heights and cells of its rows, while the cells
 * report presses, which change the private state or start a routine. The routines take their
 * arguments by value, because they outlive the call that starts them.
 */
#pragma once

#include "app/menu/SubPageContent.h"
#include "backend/records/StoreProduct.h"
#include "ui/panels/PulloutActionSheet.h"
#include "workshop/publishing/LevelCell.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

class IBuilderVisitScene;
class PageLoader;
class Shop;
class ZBPRemoteLevelManager;

// The page with the player's own levels, drafts first.
class MyLevelsPageContent final : public SubPageContent, public ScrollListDelegate, public ILevelCellDelegate {
public:
    std::string PageEventId() const override { return "MY_LEVELS"; }

    // Needs the loader that OnCreate adds.
    void Reload();

    // Offers to buy a slot for another level, because all slots are used. The level is created after the purchase.
    void DisplayBuyLevelSlotActionSheet(const StoreProduct& slot);

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;

    // dataIndex is a position in _levels, so the list has to be reloaded whenever _levels changes.
    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

    void CellDidToggle(LevelCell& cell) override;
    void CellDidPressPlay(LevelCell& cell) override;
    void CellDidPressEdit(LevelCell& cell) override;
    void CellDidEndRenaming(LevelCell& cell, const std::string& name) override;
    void CellDidPressLink(LevelCell& cell) override;
    void CellDidPressStats(LevelCell& cell) override;
    void CellDidPressReplays(LevelCell& cell) override;
    void CellDidPressDelete(LevelCell& cell) override;

private:
    ZBPRemoteLevelManager& Levels() const;
    Routine FetchData();
    void AddLost();
    bool IsLost(const std::string& levelId) const;
    void CountPublished() const;
    IBuilderVisitScene* SceneWith(const std::string& levelId) const;
    void DisplaySaveChangesPrompt();
    Routine CreateLevel();
    Routine Rename(Level level);
    Routine RefreshStats(std::string levelId);
    Routine Delete(std::string levelId);

    void Ask(std::string_view term, const Level& level, std::string_view buttonTerm, PulloutActionSheet::Callback yes);
    void Select(const std::string& levelId, LevelCell::Display display);
    void ShowSelected();
    LevelCell* SelectedCell() const;
    void BeginWithFirstOption();
    LevelCell::Display DisplayOf(const Level& level) const;

    ScrollList* _list = nullptr;
    PageLoader* _loader = nullptr;
    // Belongs to the profile page; null until OnStart.
    Shop* _shop = nullptr;
    // In the order of the rows.
    std::vector<Level> _levels;
    std::vector<std::string> _lostIds; // levels that only this device still has
    // Empty while all cells are closed.
    std::string _selectedId;           // the level whose options are shown
    // Applies only to the level with _selectedId; DisplayOf reports Closed for the others.
    LevelCell::Display _selectedDisplay = LevelCell::Display::Closed;
    // Empty until RefreshStats succeeds, and reset before each new request.
    std::optional<LevelStats> _stats; // statistics of the selected level
    Subscription _purchased;
};

} // namespace warren
