/*
 * Lets the player pick items of one class from a grid and passes them on to the page that merges
 * them. OnCreate connects the grid's callbacks, and OnStart starts loading, so Configure must have
 * set the item class by then. Fetch stores how many items a merge requires and how many the player
 * lacks. Changes of the selection and new responses go through OnSelectionChanged, which brings
 * the recipe, the buttons and the cards in line with _selectedItems.
 */
#include "app/menu/merge/MergeItemsPageContent.h"

#include "app/items/NonConsumableItemCardToggle.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/collection/ItemGrid.h"
#include "app/menu/items/ItemFilter.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/merge/ConfirmMergeItemsPageContent.h"
#include "app/menu/merge/MergeRecipe.h"
#include "app/modals/raffle/RabbitRaffleModal.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/items/RemoteRaffleManager.h"
#include "backend/records/User.h"
#include "shell/App.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// Items without source info count as common, so they can be combined with common ones.
Rarity RarityOf(const InventoryItem& item) {
    return item.sourceInfo ? item.sourceInfo->rarity : Rarity::Common;
}

} // namespace

void MergeItemsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _recipe = &Child<Element>(*this, "recipe").Owner().AddComponent<MergeRecipe>();
    _merge = &Child<Button>(*this, "merge");
    _grid = &Owner().AddComponent<ItemGrid>();
    _grid->fetch = [this](int page) { return Fetch(this, page); };
    _grid->onItemSelected = [this](const InventoryItem& item) { OnItemSelected(item); };
    _grid->onItemDeselected = [this](const InventoryItem& item) { OnItemDeselected(item); };
    // Cards can be created after the player has selected something, so each one takes on the
    // current selection right away.
    _grid->onToggleCreated = [this](Toggle& toggle, const InventoryItem& item) {
        UpdateCard(*toggle.GetComponent<NonConsumableItemCardToggle>(), item);
    };
    _grid->onRefreshed = [this] {
        // Drops selected items that the refreshed grid no longer has, so that they aren't sent to
        // be merged.
        std::erase_if(_selectedItems, [this](const InventoryItem& item) { return !_grid->Has(item); });
        OnSelectionChanged();
    };
    // The response may have changed the required and missing counts, even if the selection is the
    // same.
    _grid->onFetched = [this](GetInventoryItemsResponse&, bool) { OnSelectionChanged(); };
    _merge->onClick.AddForever([this] { OnMergePressed(); });
    Child<Button>(*this, "market").onClick.AddForever([this] {
        ItemFilter& filter = ItemFilter::Instance(); // the market must show the same item class as this page
        filter.SelectTabIndex(ItemFilter::ToItemClassIndex(_itemClass), filter.SelectedCurrencyTypeIndex());
        ItemsPageContent::OpenMarket(*GetPulloutMenu());
    });
}

void MergeItemsPageContent::Open(PulloutMenu& menu, const std::string& itemClass) {
    // Must be determined before LoadPage, which replaces the page that it leads to.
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
    // Hidden until FetchRaffle finds a raffle, and it stays hidden for rings.
    Child<Element>(*this, "raffle").Owner().SetActive(false);
    if (!isRings)
        StartRoutine(FetchRaffle());
    _grid->Load();
}

// Static with a Ref, because the page can be destroyed while the request is running. The Ref is
// therefore checked again before anything is stored in the page.
Task<RequestResult<GetInventoryItemsResponse>> MergeItemsPageContent::Fetch(Ref<MergeItemsPageContent> self, int page) {
    auto response = co_await AppOf(*self).Client<RemoteMarketManager>().GetMergeableUserItems(
        User::Current().id, self->_itemClass, page, self.Get());
    RequestResult<GetInventoryItemsResponse> result;
    result.failure = std::move(response.failure);
    if (response.success && self) {
        const GetMergeableUserItemsResponse& items = response.success->responseObject;
        // Negative counts become 0. Cast directly, -1 would turn into a huge size_t.
        self->_requiredItemCount = static_cast<size_t>(std::max(items.requiredItemCount, 0));
        self->_missingItemCount = static_cast<size_t>(std::max(items.missingItemCount, 0));
        // The grid gets just the base part of the response. The two counts are stored before that,
        // so they are up to date when onFetched runs.
        result.success.emplace().responseObject = static_cast<const GetInventoryItemsResponse&>(items);
    }
    co_return result;
}

// Merging rabbits earns raffle tickets, so shows a link to the current raffle, if there is one.
Routine MergeItemsPageContent::FetchRaffle() {
    const auto response = co_await AppOf(*this).Client<RemoteRaffleManager>().GetActiveRaffle(this);
    // A failure is treated like the absence of a raffle: no message, and the link stays hidden.
    if (!response.success || !response.success->responseObject.result)
        co_return;
    auto& link = Child<GraphicButton>(*this, "raffle");
    link.Owner().SetActive(true);
    // The handler keeps its own copy of the raffle, because the response ends with this routine.
    link.onClick.AddForever([this, raffle = *response.success->responseObject.result] {
        ModalDisplayer& modals = *GetPulloutMenu()->modalDisplayer;
        auto& modal = modals.Create<RabbitRaffleModal>("RabbitRaffleModal");
        modal.Configure(raffle);
        modals.DisplayModal(modal);
    });
}

// If enough items are already selected, the new item replaces the last one.
void MergeItemsPageContent::OnItemSelected(const InventoryItem& item) {
    // With 3 required and A, B, C selected, choosing D gives A, B, D. The check for an empty list
    // protects pop_back while the required count is still 0.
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
    ShowWhatIsMissing();
    _grid->ForEachCard(
        [this](NonConsumableItemCardToggle& card, const InventoryItem& item) { UpdateCard(card, item); });
}

// Shows how many items the player still has to get, or how many to select if there are enough.
void MergeItemsPageContent::ShowWhatIsMissing() const {
    const bool hasTooFew = _missingItemCount > 0;
    _recipe->Owner().SetActive(true);
    // With 5 required and 2 missing, 3 places are ticked off. If nothing is missing, none are, and
    // the chosen items alone show the progress.
    _recipe->Show(_requiredItemCount, _selectedItems, hasTooFew ? _requiredItemCount - _missingItemCount : 0);
    auto& nothing = Child<Element>(*this, "nothing");
    nothing.Owner().SetActive(hasTooFew);
    Child<Label>(nothing, "Text").SetParam("COUNT", std::to_string(_missingItemCount));
    Child<Element>(*this, "market").Owner().SetActive(hasTooFew);

    // Unsigned, so the selection must not exceed the required count. With 5 required and 3
    // selected, the button is disabled and asks for 2 more; at 0 it offers the merge.
    const size_t missing = _requiredItemCount - _selectedItems.size();
    Child<Element>(*this, "options").Owner().SetActive(!hasTooFew);
    _merge->SetInteractable(missing == 0);
    auto& text = Child<Label>(*_merge, "text");
    text.SetTerm(missing > 0 ? "Pullout/Merge/SELECT_MORE" : "Pullout/Merge/MERGE");
    text.SetParam("COUNT", std::to_string(missing));
}

void MergeItemsPageContent::UpdateCard(NonConsumableItemCardToggle& card, const InventoryItem& item) const {
    // Silently, because a toggle event would come back as a selection or deselection by the
    // player.
    card.GetToggle().SetIsOnSilently(std::ranges::count(_selectedItems, item) > 0);
    // The first selected item sets the rarity. Others are locked until the selection is empty
    // again, while selected cards stay enabled and can be deselected.
    card.GetToggle().SetInteractable(_selectedItems.empty() || RarityOf(item) == RarityOf(_selectedItems.front()));
    card.UpdateAlpha(true);
}

void MergeItemsPageContent::OnMergePressed() const {
    PulloutMenu& menu = *GetPulloutMenu();
    const auto selected = _selectedItems; // copied, because loading the next page destroys this one
    const auto items = _back;
    // Runs when this page no longer exists, so it captures the menu and copies instead of `this`.
    // It opens a new page, where the selection starts out empty.
    const auto reselect = [&menu, itemClass = _itemClass, items] {
        auto* page = PulloutMenuExtensions::LoadPage<MergeItemsPageContent>(menu, ZBPageData::MergeItemsPageData());
        if (page)
            page->Configure(itemClass, items);
    };
    auto* page =
        PulloutMenuExtensions::LoadPage<ConfirmMergeItemsPageContent>(menu, ZBPageData::ConfirmMergeItemsPageData());
    // Going back leads to a new selection, while finishing leads to the page that was open before
    // this one.
    if (page)
        page->Configure(selected, reselect, items);
}

} // namespace warren
