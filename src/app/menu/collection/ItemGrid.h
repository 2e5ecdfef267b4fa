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

// A list of items with four cards in a row, fetched page by page. Belongs on the object that contains the list. If that
// object has a `ToggleGroup`, the player can choose one card, which stays chosen while the page's action sheet is open.
// The sheet is updated if the chosen item changes elsewhere.
class ItemGrid final : public Component, public ScrollListDelegate {
public:
    std::function<Task<RequestResult<GetInventoryItemsResponse>>(int page)> fetch;
    // Called with each fetched page. The callback may change the page.
    std::function<void(GetInventoryItemsResponse& response, bool isFirst)> onFetched;
    ItemCollectionCell::ItemCallback onItemSelected;
    ItemCollectionCell::ItemCallback onItemDeselected;
    ItemCollectionCell::ToggleCallback onToggleCreated;
    std::function<void()> onRefreshed; // called after RefreshPages(): items may have disappeared

    // Fetches the list from its first page.
    void Load();
    // Fetches the loaded pages again. The scroll position stays the same.
    void RefreshPages();
    // Changes the loaded items, without a request to the backend.
    void ForEachItem(const std::function<void(InventoryItem&)>& change);
    bool Has(const InventoryItem& item) const;
    // Calls `visit` for each visible card.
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
    std::optional<InventoryItem> _chosen; // the item whose action sheet is open
    Subscription _sheetDismissed;
    RoutineHandle _refreshing;
};

} // namespace warren
