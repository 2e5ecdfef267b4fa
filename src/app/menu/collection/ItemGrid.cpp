/*
 * Fetches items page by page, shows them in rows of cards and keeps the player's choice in step
 * with the action sheet. PageLoader asks for the next page through FetchCurrentPage, while
 * RefreshPages reads the loaded ones again and replaces just those that differ. Both pass a page
 * through onFetched before storing it. The owner must set fetch before calling Load, and
 * onItemSelected before a card can be chosen.
 */
#include "app/menu/collection/ItemGrid.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "engine/ComponentCast.h"
#include "engine/ListenWhileAlive.h"
#include "engine/RecordJson.h"
#include "shell/menu/PageLoader.h"
#include "ui/Child.h"
#include "ui/Toggle.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

#include <algorithm>
#include <utility>

namespace warren {

void ItemGrid::OnCreate() {
    _list = &Child<ScrollList>(*this, "list");
    _group = GetComponent<ToggleGroup>();
    _loader = &Owner().AddComponent<PageLoader>();
    _loader->fetch = [this] { return FetchCurrentPage(); };
    _loader->renew = [this] { RefreshPages(); };
    _loader->ShowIn(*_list, *this, [this] { return _items.HasMore(); });
}

void ItemGrid::OnStart() {
    PulloutActionSheet& sheet = PulloutPageNav::FindPulloutPage(*this)->ActionSheet();
    _sheetDismissed = ListenWhileAlive(*this, sheet.onDidDismiss, [this](PulloutActionSheet&) {
        _chosen.reset();
        if (Toggle* chosen = _group ? _group->Active() : nullptr)
            chosen->SetIsOn(false);
    });
}

void ItemGrid::Load() {
    // A refresh still under way could go on to write into the new list, so it's stopped before the
    // items are cleared.
    _refreshing.Stop();
    _items.Clear();
    _list->ReloadData();
    _list->JumpTo(0);
    _loader->Begin();
}

Routine ItemGrid::FetchCurrentPage() {
    auto response = co_await fetch(_items.Page());
    if (response.success) {
        GetInventoryItemsResponse& page = response.success->responseObject;
        // Must run before the page is stored, because the page is moved away there and IsLoaded
        // tells whether it's the first.
        if (onFetched)
            onFetched(page, !_items.IsLoaded());
        _items.UpsertPage(std::move(page));
    } else if (response.failure) {
        _loader->Fail(*response.failure);
    }
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

void ItemGrid::RefreshPages() {
    _refreshing.Stop();
    if (_items.IsLoaded() && IsActiveAndEnabled())
        _refreshing = StartRoutine(FetchPagesAgain());
}

Routine ItemGrid::FetchPagesAgain() {
    for (int page = 0; page < _items.Page(); ++page) {
        auto response = co_await fetch(page);
        // The number of pages may have changed during the wait, so the index is checked again. A
        // failed page keeps its old items.
        if (!response.success || page >= _items.Page())
            continue;
        GetInventoryItemsResponse& items = response.success->responseObject;
        if (onFetched)
            onFetched(items, page == 0);
        // Compared after onFetched, since the stored page went through it too. Otherwise an item
        // that the callback adds would look like a change.
        if (AreFieldsEqual(items, _items.Pages()[static_cast<size_t>(page)]))
            continue;
        _items.ReplacePage(static_cast<size_t>(page), std::move(items));
        ScrollListExtensions::ReloadDataWithDeselect(_list);
        ShowChosen();
    }
    if (onRefreshed)
        onRefreshed();
}

// Updates the open action sheet if the chosen item has changed. Closes it if the player no longer has the item.
void ItemGrid::ShowChosen() {
    if (!_chosen)
        return;
    const auto chosen = std::ranges::find(_items.CellItems(), _chosen->id, &InventoryItem::id);
    const bool isThere = chosen != _items.CellItems().end();
    if (isThere && AreFieldsEqual(*chosen, *_chosen))
        return;
    // Dismissing clears _chosen through the handler in OnStart, so the new version is stored again
    // before the sheet is reopened for it.
    PulloutPageNav::FindPulloutPage(*this)->ActionSheet().Dismiss(0);
    if (isThere)
        onItemSelected(*(_chosen = *chosen));
}

void ItemGrid::ForEachItem(const std::function<void(InventoryItem&)>& change) {
    std::ranges::for_each(_items.CellItems(), change);
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

bool ItemGrid::Has(const InventoryItem& item) const {
    return std::ranges::find(_items.CellItems(), item.id, &InventoryItem::id) != _items.CellItems().end();
}

void ItemGrid::ForEachCard(const std::function<void(NonConsumableItemCardToggle&, const InventoryItem&)>& visit) const {
    for (CellView* row : _list->VisibleCells()) {
        if (const auto* cards = ComponentCast<ItemCollectionCell>(*row))
            cards->ForEachCard(visit);
    }
}

// Leaves out an incomplete last row while another page may fill it.
int ItemGrid::GetNumberOfCells(ScrollList&) {
    // With 10 items, 10 / 4 gives 2 rows while more pages may come, and (10 + 3) / 4 gives 3 rows
    // once the list is complete.
    const int count = static_cast<int>(_items.CellItems().size());
    return (_items.HasMore() ? count : count + ColumnCount - 1) / ColumnCount;
}

float ItemGrid::GetCellViewSize(ScrollList& list, int) {
    return list.HeightOf("cards_row");
}

CellView& ItemGrid::GetCellView(ScrollList& list, int dataIndex) {
    const std::span<const InventoryItem> items = _items.CellItems();
    const size_t first = static_cast<size_t>(dataIndex) * ItemCollectionCell::ColumnCount;
    auto& row = list.TakeCell<ItemCollectionCell>("cards_row");
    // With 10 items, row 2 starts at item 8 and holds min(4, 2) = 2 cards.
    const auto shown = items.subspan(first, std::min(ItemCollectionCell::ColumnCount, items.size() - first));
    if (!_group) {
        row.Configure(shown, nullptr, onItemSelected, onItemDeselected, onToggleCreated);
        return row;
    }
    // Passes on the stored copy, which is reset when the sheet closes. A callback that needs the
    // item later must copy it.
    row.Configure(shown, _group, [this](const InventoryItem& item) { onItemSelected(*(_chosen = item)); });
    row.ForEachCard([this](NonConsumableItemCardToggle& card, const InventoryItem& item) {
        // Restores the mark when a row is built again, silently, so that scrolling doesn't count
        // as choosing the card.
        card.GetToggle().SetIsOnSilently(_chosen && item.id == _chosen->id);
    });
    return row;
}

} // namespace warren
