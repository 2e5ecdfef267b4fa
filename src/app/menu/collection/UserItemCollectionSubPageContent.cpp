/*
 * Connects a paged item grid, the shared item filter and an action sheet into one list of a
 * player's rabbits or rings. A change of the filter resets the page and loads the grid. A fetched
 * page then goes through OnFetched, which may add entries that the backend didn't send, and
 * WearChosen, which looks for an item requested by another page. Selecting a card leads through
 * DisplayOptions to the sheet, whose callbacks open the pages for selling and for attaching a
 * ring. OnCreate has to run before OnStart, because the first load starts there and needs the
 * callbacks.
 */
#include "app/menu/collection/UserItemCollectionSubPageContent.h"

#include "app/items/ItemExtensions.h"
#include "app/items/NonConsumableItemCardToggle.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/collection/AttachRingPageContent.h"
#include "app/menu/collection/ItemGrid.h"
#include "app/menu/collection/ItemOptions.h"
#include "app/menu/items/ItemFilter.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/items/SellItemPageContent.h"
#include "app/menu/merge/MergeItemsPageContent.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/records/UserData.h"
#include "core/BehaviourExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <utility>

namespace warren {

void UserItemCollectionSubPageContent::OnCreate() {
    SubPageContent::OnCreate();
    _grid = &Owner().AddComponent<ItemGrid>();
    _options = &Owner().AddComponent<ItemOptions>();
    _primaryButton = &Child<Button>(*this, "primary");
    // Reads the user and the filter at the time of the request, so a reload after a change of tab
    // asks for the new class without rewiring the grid.
    _grid->fetch = [this](int page) {
        return AppOf(*this).Client<RemoteMarketManager>().GetUserItems(page, UserId(),
                                                                       ItemFilter::Instance().SelectedItemClass());
    };
    // The page is passed by reference, so entries that OnFetched adds end up in the grid, and
    // WearChosen can find them too.
    _grid->onFetched = [this](GetInventoryItemsResponse& page, bool isFirst) {
        OnFetched(page, isFirst);
        WearChosen(page.result);
        // Clears the flag while reading it, so one call of CelebrateWorn leads to one animation
        // and not to another with the next page.
        if (std::exchange(_celebratesWorn, false))
            BehaviourExtensions::OnUpdate(*this, [this] { Celebrate(); }); // waits until the cards exist
    };
    _grid->onItemSelected = [this](const InventoryItem& item) { DisplayOptions(item); };
    _options->onSellPressed = [this](const InventoryItem& item) { OnSellItemPressed(item); };
    _options->onAttachRingPressed = [this](const InventoryItem& ring) { OnAttachRingPressed(ring); };
}

void UserItemCollectionSubPageContent::DisplayOptions(const InventoryItem& item) {
    // The key gets a fixed, translated name and skips the name lookup that rabbits and rings need.
    if (item.itemClass == ItemClass::WhitelistKey) {
        OnItemSelected(item, MediaOf(*this).terms.Get("EARLY_ACCESS_KEY"));
        return;
    }
    // The name arrives through a callback, so the item is captured by value: the caller's
    // reference may have ended by then.
    ItemExtensions::GetFormattedName(item.GetItemInfo(), *this, true,
                                     [this, item](const std::string& name) { OnItemSelected(item, name); });
}

void UserItemCollectionSubPageContent::OnStart() {
    SubPageContent::OnStart();
    ItemFilter& filter = ItemFilter::Instance();
    // This page has no toggles for currencies, so the currency in the shared filter stays as
    // another page left it.
    filter.ListenToToggleGroups(&Child<EventToggleGroup>(*this, "item_classes"), nullptr);
    _subscriptions.push_back(ListenWhileAlive(*this, filter.onItemFilterChanged,
                                              [this](const std::string&, CurrencyType) { OnItemFilterChanged(); }));
    // Selects what is already selected. This raises the filter event even without a change, and
    // that event starts the first load, so the subscription above must exist by now.
    filter.SelectTabIndex(filter.SelectedItemClassIndex(), filter.SelectedCurrencyTypeIndex());
}

// Puts the page in a neutral state while the new list loads: both notices are hidden, and the
// button offers merging until OnFetched knows how many items there are.
void UserItemCollectionSubPageContent::OnItemFilterChanged() {
    _primaryButton->Owner().SetActive(IsCurrentUser());
    UpdatePrimaryButtonToMerge();
    Child<Element>(*this, "info").Owner().SetActive(false);
    Child<Element>(*this, "nothing").Owner().SetActive(false);
    _grid->Load();
}

void UserItemCollectionSubPageContent::OnFetched(GetInventoryItemsResponse& page, bool isFirst) {
    constexpr size_t TooFewToMerge = 2;
    // Counted before the default rabbit is added below, which would distort the result: two owned
    // rabbits are too few, but with the default one they would count as three.
    const bool hasTooFew = !ItemFilter::Instance().IsRingsFilter() && page.result.size() <= TooFewToMerge;
    // A missing next page and a next page of 0 both mean that this is the last one.
    const bool isLast = page.nextPage.value_or(0) <= 0;
    // With an empty page and no ring on the equipped rabbit, nothing is added, so the list stays
    // empty and the notice for that can appear.
    const bool needsDefaultRabbit = !page.result.empty() || UserData::Current().equippedRabbit.equippedRing;
    if (IsCurrentUser() && !ItemFilter::Instance().IsRingsFilter() && needsDefaultRabbit && isLast)
        page.result.push_back(ItemOptions::DefaultRabbit()); // so that the player can equip it, or take off its ring
    if (!isFirst)
        return;
    // Set by the first response, whatever it holds, so the automatic switch happens at most once.
    // Otherwise a player whose items are in neither class would be sent back and forth between the
    // two tabs.
    const bool begins = !std::exchange(_hasBegun, true);
    if (begins && page.result.empty() && IsCurrentUser() && UserData::Current().itemsCount > 0)
        return ShowOtherKind();
    // Must come before the key is inserted below: a player who has a key but no items still sees
    // the notice that there is nothing yet.
    ShowInfo(!page.result.empty());
    if (!IsCurrentUser())
        return;
    if (hasTooFew)
        UpdatePrimaryButtonToMarket();
    else
        UpdatePrimaryButtonToMerge();
    // Reached for the first page alone, so the key appears once, at the top of either tab.
    if (UserData::Current().whitelistRemaining.value_or(0) > 0)
        page.result.insert(page.result.begin(), InventoryItem::WhitelistKeyInventoryItem(UserId()));
}

// Switches the list from rings to rabbits, or from rabbits to rings. Called if the player owns none of the listed
// class, but some of the other.
void UserItemCollectionSubPageContent::ShowOtherKind() {
    BehaviourExtensions::OnUpdate(*this, [] { // waits until the current response has been handled
        ItemFilter& filter = ItemFilter::Instance();
        const bool isRings = filter.IsRingsFilter();
        filter.SelectTabIndex(isRings ? ItemFilter::ItemClassIndex::Rabbit : ItemFilter::ItemClassIndex::Ring,
                              filter.SelectedCurrencyTypeIndex());
    });
}

// Equips the item that was chosen on another page. If several items match, equips the last one, which is the newest.
void UserItemCollectionSubPageContent::WearChosen(const std::vector<InventoryItem>& items) {
    // Without a pending choice the test fails for all items. If this page has no match, the choice
    // is kept for the next page that is fetched.
    const auto found = std::find_if(items.rbegin(), items.rend(), [this](const InventoryItem& item) {
        return _chosen && item.itemClass == _chosen->itemClass && item.GetItemInfo().skinName == _chosen->skinName;
    });
    if (found == items.rend())
        return;
    // Forgotten before acting on it, so that a later page or a reload doesn't equip the item
    // again.
    _chosen.reset();
    // An item that is for sale isn't equipped directly; its action sheet opens instead.
    if (found->IsForSale())
        DisplayOptions(*found);
    else
        _options->Wear(*found);
}

// Compares inventory ids, so of several items with the same look just the worn one is animated.
// The ring is checked first, because the rabbit may wear none.
void UserItemCollectionSubPageContent::Celebrate() const {
    const Item& rabbit = UserData::Current().equippedRabbit;
    const auto& ring = rabbit.equippedRing;
    _grid->ForEachCard([&](const NonConsumableItemCardToggle& card, const InventoryItem& item) {
        if (item.id == rabbit.inventoryItemId || (ring && item.id == ring->inventoryItemId))
            card.Celebrate();
    });
}

// Explains what rings are for, or says that there are no items yet.
void UserItemCollectionSubPageContent::ShowInfo(bool hasItems) const {
    // Own rings show the explanation, an empty list shows the other notice, and a list of rabbits
    // or of another player's items shows neither.
    const bool isAboutRings = ItemFilter::Instance().IsRingsFilter() && IsCurrentUser();
    Child<Element>(*this, "info").Owner().SetActive(hasItems && isAboutRings);
    Child<Element>(*this, "nothing").Owner().SetActive(!hasItems);
}

// Replaces the button's action. The button is set up again with each change of the filter, so
// without Clear one press would run all the earlier actions as well.
void UserItemCollectionSubPageContent::SetPrimaryButton(const char* term, std::function<void()> action) const {
    Child<Label>(*_primaryButton, "text").SetTerm(term);
    _primaryButton->onClick.Clear();
    _primaryButton->onClick.AddForever(std::move(action));
}

void UserItemCollectionSubPageContent::UpdatePrimaryButtonToMerge() const {
    SetPrimaryButton(ItemFilter::Instance().IsRingsFilter() ? "Pullout/Merge/MERGE_RINGS"
                                                            : "Pullout/Merge/MERGE_RABBITS",
                     [this] { OnMergeButtonPressed(); });
}

void UserItemCollectionSubPageContent::UpdatePrimaryButtonToMarket() const {
    SetPrimaryButton("Pullout/MyItems/RABBIT_MARKET", [this] { ItemsPageContent::OpenMarket(*GetPulloutMenu()); });
}

// Both branches of DisplayOptions end here, so an override sees the selection of keys as well as
// of rabbits and rings.
void UserItemCollectionSubPageContent::OnItemSelected(const InventoryItem& item, const std::string& name) {
    if (IsCurrentUser())
        _options->DisplayCurrentUserItemOptions(item, name);
    else
        _options->DisplayOther(item, name);
}

void UserItemCollectionSubPageContent::OnMergeButtonPressed() const {
    MergeItemsPageContent::Open(*GetPulloutMenu(), ItemFilter::Instance().SelectedItemClass());
}

void UserItemCollectionSubPageContent::OnSellItemPressed(const InventoryItem& item) const {
    PulloutMenu& menu = *GetPulloutMenu();
    // Taken before LoadPage changes which page the menu shows.
    const auto back = PulloutMenuExtensions::WayBack(menu);
    if (auto* page = PulloutMenuExtensions::LoadPage<SellItemPageContent>(menu, ZBPageData::SellItemPageData()))
        page->Configure(item, back);
}

void UserItemCollectionSubPageContent::OnAttachRingPressed(const InventoryItem& ring) const {
    PulloutMenu& menu = *GetPulloutMenu();
    const auto back = PulloutMenuExtensions::WayBack(menu);
    if (auto* page = PulloutMenuExtensions::LoadPage<AttachRingPageContent>(menu, ZBPageData::AttachRingPageData()))
        page->Configure(ring, back);
}

// The cast relies on this tab being built as MyItemsSubPageContent. Wear just stores the choice;
// WearChosen acts on it when a page of items arrives.
void MyItemsSubPageContent::OpenIn(TabbedPageContent& page, const ItemInfo& item) {
    if (SubPageContent* items = page.SelectSubPageData(SubPageData::MyItemsPageData))
        static_cast<MyItemsSubPageContent*>(items)->Wear(item);
}

void MyItemsSubPageContent::CelebrateIn(TabbedPageContent& page) {
    if (SubPageContent* items = page.SelectSubPageData(SubPageData::MyItemsPageData))
        static_cast<MyItemsSubPageContent*>(items)->CelebrateWorn();
}

} // namespace warren
