#pragma once

#include "app/items/ItemCollectionCell.h"
#include "backend/RequestResult.h"
#include "backend/records/Market.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "shell/menu/PageableDataSource.h"

namespace warren {

class PageLoader;
class ToggleGroup;

// A collection of any size, four cards in a row, which it fetches page by page. Stands on the object that the list is
// in; a `ToggleGroup` there lets the player choose one card, for as long as the page's action sheet is open. The sheet
// follows what becomes of that item elsewhere.
class ItemGrid final : public Component, public ScrollListDelegate {
public:
    std::function<Task<RequestResult<GetInventoryItemsResponse>>(int page)> fetch;
    // What has come may still be changed.
    std::function<void(GetInventoryItemsResponse& response, bool isFirst)> onFetched;
    ItemCollectionCell::ItemCallback onItemSelected;
    ItemCollectionCell::ItemCallback onItemDeselected;
    ItemCollectionCell::ToggleCallback onToggleCreated;
    std::function<void()> onRefreshed; // something may be gone

    // From the first page on.
    void Load();
    // Asks anew for what is there already. The player stays where he is in the list.
    void RefreshPages();
    // Changes what is shown, without asking the backend.
    void ForEachItem(const std::function<void(InventoryItem&)>& change);
    bool Has(const InventoryItem& item) const;
    // That are seen.
    void ForEachCard(const std::function<void(NonConsumableItemCardToggle&, const InventoryItem&)>& visit) const;

    void OnCreate() override;
    void OnStart() override;

    int GetNumberOfCells(ScrollList& list) override;
    float GetCellViewSize(ScrollList& list, int dataIndex) override;
    CellView& GetCellView(ScrollList& list, int dataIndex) override;

private:
    static constexpr int ColumnCount = static_cast<int>(ItemCollectionCell::ColumnCount);

    Routine FetchCurrentPage();
    Routine FetchPagesAgain();
    void ShowChosen();

    ScrollList* _list = nullptr;
    ToggleGroup* _group = nullptr;
    PageLoader* _loader = nullptr;
    PageableDataSource<GetInventoryItemsResponse> _items;
    std::optional<InventoryItem> _chosen; // which the action sheet is about
    Subscription _sheetDismissed;
    RoutineHandle _refreshing;
};

} // namespace warren
