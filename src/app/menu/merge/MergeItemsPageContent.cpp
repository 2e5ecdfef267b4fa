#include "app/menu/merge/MergeItemsPageContent.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/collection/ItemGrid.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/merge/ConfirmMergeItemsPageContent.h"
#include "app/modals/raffle/RabbitRaffleModal.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/items/RemoteRaffleManager.h"
#include "backend/records/User.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

Rarity RarityOf(const InventoryItem& item) {
    return item.sourceInfo ? item.sourceInfo->rarity : Rarity::Common;
}

} // namespace

void MergeItemsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _countToMerge = &Child<Label>(*this, "count");
    _grid = &Owner().AddComponent<ItemGrid>();
    _grid->fetch = [this](int page) { return Fetch(this, page); };
    _grid->onItemSelected = [this](const InventoryItem& item) { OnItemSelected(item); };
    _grid->onItemDeselected = [this](const InventoryItem& item) { OnItemDeselected(item); };
    _grid->onToggleCreated = [this](Toggle& toggle, const InventoryItem& item) {
        UpdateCard(*toggle.GetComponent<NonConsumableItemCardToggle>(), item);
    };
    _grid->onRefreshed = [this] {
        std::erase_if(_selectedItems, [this](const InventoryItem& item) { return !_grid->Has(item); });
        OnSelectionChanged();
    };
    _grid->onFetched = [this](GetInventoryItemsResponse& answer, bool isFirst) {
        const bool isEmpty = isFirst && answer.result.empty();
        auto& about = Child<Label>(*this, "about");
        about.SetTerm("Pullout/Merge/ABOUT");
        about.SetParam("COUNT", std::to_string(_requiredItemCount));
        auto& nothing = Child<Element>(*this, "nothing");
        nothing.Owner().SetActive(isEmpty);
        Child<Label>(nothing, "Text").SetParam("COUNT", std::to_string(_missingItemCount));
        Child<Element>(*this, "options").Owner().SetActive(!isEmpty);
        Child<Element>(*this, "market").Owner().SetActive(isEmpty);
        UpdateCountToMergeText();
    };
    Child<Button>(*this, "cancel").onClick.AddForever([this] { OnBackPressed(); });
    Child<Button>(*this, "market").onClick.AddForever([this] { ItemsPageContent::OpenMarket(*GetPulloutMenu()); });
    Child<Button>(*this, "merge").onClick.AddForever([this] { OnMergePressed(); });
}

void MergeItemsPageContent::Open(PulloutMenu& menu, const std::string& itemClass) {
    const auto back = PulloutMenuExtensions::WayBack(menu);
    if (auto* page = PulloutMenuExtensions::LoadPage<MergeItemsPageContent>(menu, ZBPageData::MergeItemsPageData()))
        page->Configure(itemClass, back);
}

void MergeItemsPageContent::Configure(const std::string& itemClass, std::function<void()> back) {
    _itemClass = itemClass;
    _back = std::move(back);
    GetPulloutPage()->DisplayBackButton(_back);
}

void MergeItemsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    const bool isRings = _itemClass == ItemClass::Ring;
    const char* term = isRings ? "Pullout/Merge/MERGE_RINGS" : "Pullout/Merge/MERGE_RABBITS";
    GetPulloutPage()->TitleText().SetTerm(term);
    Child<Label>(Child<Button>(*this, "market"), "text")
        .SetTerm(isRings ? "Pullout/MyItems/RING_MARKET" : "Pullout/MyItems/RABBIT_MARKET");
    Child<Label>(Child<Element>(*this, "nothing"), "Text")
        .SetTerm(isRings ? "Pullout/Merge/NOTHING" : "Pullout/Merge/TOO_FEW_RABBITS");
    Child<Element>(*this, "raffle").Owner().SetActive(false);
    if (!isRings)
        StartRoutine(FetchRaffle());
    UpdateCountToMergeText();
    _grid->Load();
}

Task<RequestResult<GetInventoryItemsResponse>> MergeItemsPageContent::Fetch(Ref<MergeItemsPageContent> self, int page) {
    auto answer = co_await AppOf(*self).Client<RemoteMarketManager>().GetMergeableUserItems(
        User::Current().id, self->_itemClass, page, self.Get());
    RequestResult<GetInventoryItemsResponse> result;
    result.failure = std::move(answer.failure);
    if (answer.success && self) {
        const GetMergeableUserItemsResponse& items = answer.success->responseObject;
        self->_requiredItemCount = static_cast<size_t>(std::max(items.requiredItemCount, 0));
        self->_missingItemCount = items.missingItemCount;
        result.success.emplace().responseObject = static_cast<const GetInventoryItemsResponse&>(items);
    }
    co_return result;
}

// Merged rabbits bring tickets while there is something to win.
Routine MergeItemsPageContent::FetchRaffle() {
    const auto answer = co_await AppOf(*this).Client<RemoteRaffleManager>().GetActiveRaffle(this);
    if (!answer.success || !answer.success->responseObject.result)
        co_return;
    auto& link = Child<Button>(*this, "raffle");
    link.Owner().SetActive(true);
    link.onClick.AddForever([this, raffle = *answer.success->responseObject.result] {
        ModalDisplayer& modals = *GetPulloutMenu()->modalDisplayer;
        auto& modal = modals.Create<RabbitRaffleModal>("RabbitRaffleModal");
        modal.Configure(raffle);
        modals.DisplayModal(modal);
    });
}

// One more than a merge takes replaces the last choice.
void MergeItemsPageContent::OnItemSelected(const InventoryItem& item) {
    if (!_selectedItems.empty() && _selectedItems.size() >= _requiredItemCount)
        _selectedItems.pop_back();
    _selectedItems.push_back(item);
    OnSelectionChanged();
}

void MergeItemsPageContent::OnItemDeselected(const InventoryItem& item) {
    std::erase(_selectedItems, item);
    OnSelectionChanged();
}

void MergeItemsPageContent::OnSelectionChanged() const {
    UpdateCountToMergeText();
    _grid->ForEachCard(
        [this](NonConsumableItemCardToggle& card, const InventoryItem& item) { UpdateCard(card, item); });
}

void MergeItemsPageContent::UpdateCard(NonConsumableItemCardToggle& card, const InventoryItem& item) const {
    card.GetToggle().SetIsOnSilently(std::ranges::count(_selectedItems, item) > 0);
    card.GetToggle().SetInteractable(_selectedItems.empty() || RarityOf(item) == RarityOf(_selectedItems.front()));
    card.UpdateAlpha(true);
}

void MergeItemsPageContent::UpdateCountToMergeText() const {
    const bool isEmpty = Child<Element>(*this, "nothing").Owner().IsActive();
    _countToMerge->Owner().SetActive(_requiredItemCount > 0 && !isEmpty);
    const size_t missing = _requiredItemCount - _selectedItems.size();
    _countToMerge->SetTerm(missing > 0 ? "Pullout/Merge/SELECT_MORE" : "Pullout/Merge/READY_TO_MERGE");
    _countToMerge->SetParam("COUNT", std::to_string(missing));
}

void MergeItemsPageContent::OnMergePressed() const {
    if (_requiredItemCount == 0 || _selectedItems.size() < _requiredItemCount) {
        Toast::DisplayErrorText(_countToMerge->Shown());
        return;
    }
    PulloutMenu& menu = *GetPulloutMenu();
    const auto selected = _selectedItems; // this page goes
    const auto items = _back;
    const auto reselect = [&menu, itemClass = _itemClass, items] {
        auto* page = PulloutMenuExtensions::LoadPage<MergeItemsPageContent>(menu, ZBPageData::MergeItemsPageData());
        if (page)
            page->Configure(itemClass, items);
    };
    auto* page =
        PulloutMenuExtensions::LoadPage<ConfirmMergeItemsPageContent>(menu, ZBPageData::ConfirmMergeItemsPageData());
    if (page)
        page->Configure(selected, reselect, items);
}

} // namespace warren
