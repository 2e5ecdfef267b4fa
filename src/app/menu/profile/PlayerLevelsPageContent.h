/*
 * Declares a list page that is fed by two requests: one gives the levels, the other the gold found
 * in them, which is looked up by level id when a row is built.
 */
#pragma once

#include "app/menu/SubPageContent.h"
#include "backend/records/Kingdom.h"
#include "engine/OrderedMap.h"
#include "ui/ScrollList.h"

#include <vector>

namespace warren {

class PageLoader;

// The levels that a player has published, the newest first. Pressing a level plays it.
class PlayerLevelsPageContent final : public SubPageContent, public ScrollListDelegate {
public:
    std::string PageEventId() const override { return "PLAYER_LEVELS"; }

    void OnCreate() override;
    void OnStart() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    Routine FetchData();
    void ShowCurrentLevel();
    Routine OnLevelPressed(std::string sharingToken);

    ScrollList* _list = nullptr;
    PageLoader* _loader = nullptr;
    // A row's index is the index in this vector, so reload the list after changing it.
    std::vector<BuilderLevelIndex> _levels;
    OrderedMap<int32_t> _goldFoundByLevelId;
};

} // namespace warren
