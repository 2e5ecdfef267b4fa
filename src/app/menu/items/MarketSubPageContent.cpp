/*
 * Fills one scrolling list with an introduction row, the game's products and the players'
 * listings, in that order. A changed filter or a required refresh starts the page loader, whose
 * fetch function is Load(): it gets the products if they are missing, then one page of listings,
 * and reloads the list. The list then asks back for the number, height and content of its rows,
 * and PlaceOf() turns a row's index into a position in the right collection. For ether the list is
 * hidden, and a separate view loads the unique items.
 */
#include "app/menu/items/MarketSubPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SubPageData.h"
#include "app/menu/collection/NFTItemsSubPageContent.h"
#include "app/menu/collection/UserItemCollectionSubPageContent.h"
#include "app/menu/items/ItemFilter.h"
#include "app/menu/items/ItemProductCell.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "app/menu/items/UserItemProductCell.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/items/RemoteMarketManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/menu/PageLoader.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Label.h"
#include "ui/ListCells.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>

namespace warren {

void MarketSubPageContent::OnCreate() {
    SubPageContent::OnCreate();
    _list = &Child<ScrollList>(*this, "list");
    _nftItems = &Child<Element>(*this, "unique_items").Owner().AddComponent<NFTItemsSubPageContent>();
    _ringPreviews = GetComponent<ToggleGroup>();
    _loader = &Owner().AddComponent<PageLoader>();
    // The first load and later pages share this function. `_hasProducts` tells Load() whether the
    // products have to be fetched too.
    _loader->fetch = [this] { return Load(); };
    _loader->renew = [this] { Renew(); };
}

void MarketSubPageContent::OnStart() {
    SubPageContent::OnStart();
    // The cast isn't checked, so this content works only as a tab of an ItemsPageContent.
    _shop = &static_cast<ItemsPageContent*>(GetTabbedPageContent())->GetShop();
    PurchaseCoordinatorDelegate& results = _shop->Results();
    _subscriptions.push_back(
        ListenWhileAlive(*this, results.onPurchaseSuccess, [this](const IStoreProduct&) { OnPurchaseSuccess(); }));
    _subscriptions.push_back(ListenWhileAlive(*this, results.onProductRefreshRequired, [this] { Renew(); }));

    _loader->ShowIn(*_list, *this, [this] { return _listings.HasMore(); });
    ItemFilter& filter = ItemFilter::Instance();
    filter.ListenToToggleGroups(&Child<EventToggleGroup>(*this, "item_classes"),
                                &Child<EventToggleGroup>(*this, "currencies"));
    _subscriptions.push_back(ListenWhileAlive(*this, filter.onItemFilterChanged,
                                              [this](const std::string&, CurrencyType) { ReloadPage(); }));
    // Comes last, so that a filter change raised by this selection finds the shop, the loader and
    // the listeners ready.
    filter.SelectTabIndex(filter.SelectedItemClassIndex(), filter.SelectedCurrencyTypeIndex());
}

// Starts over for the current filter. Just one of the two views is active at a time, and ether
// never reaches the loader.
void MarketSubPageContent::ReloadPage() {
    const bool isForEther = ItemFilter::Instance().SelectedCurrencyType() == CurrencyType::Ether;
    _list->Owner().SetActive(!isForEther);
    _nftItems->Owner().SetActive(isForEther);
    if (isForEther)
        return _nftItems->LoadPageContent();
    // With both flags false, Load() fetches the products again and the list jumps back to its
    // beginning.
    _hasProducts = _staysInPlace = false;
    _loader->Begin();
}

// Fetches everything again for the same filter, but keeps the scroll position, unlike
// ReloadPage().
void MarketSubPageContent::Renew() {
    if (!_list->Owner().IsActive())
        return; // unique items have a list of their own
    _hasProducts = false;
    _staysInPlace = true;
    _loader->Begin();
}

// The flag is tested twice because the fetch in between may set it. If that fetch fails, the flag
// stays false, the listings are skipped and the next load tries the products again. For later
// pages it is already true, so just listings are requested.
Routine MarketSubPageContent::Load() {
    if (!_hasProducts)
        co_await FetchStoreProducts();
    if (_hasProducts)
        co_await LoadListings();
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

Routine MarketSubPageContent::FetchStoreProducts() {
    const ItemFilter& filter = ItemFilter::Instance();
    const auto products = co_await AppOf(*this).Client<RemoteItemManager>().GetStoreProducts(
        filter.SelectedItemClass(), {filter.SelectedCurrencyType()}, this);
    // Cleared after the answer has arrived, so the old rows keep their data during the wait. The
    // listings go too, since they belong to the same old load. After a failure both stay empty,
    // and Load() reduces the list to its introduction row.
    _storeProducts.clear(); // removes the products of the previous filter
    _listings.Clear();
    if (products.failure)
        _loader->Fail(*products.failure);
    // `_hasProducts` is still false here, which keeps Load() from asking for listings.
    if (!products.success)
        co_return;
    // Acknowledged once the products have arrived, so a failed load doesn't use up the news.
    AppOf(*this).Client<RemoteNotificationsManager>().AcknowledgeNotificationType(NotificationType::NewItems);
    _hasProducts = true;
    _storeProducts = products.success->responseObject.storeProducts;
    _ownedProducts = products.success->responseObject.ownedProducts;
    // Shows the products at once, before the slower path through the listings ends. Load() reloads
    // the list again afterwards.
    ScrollListExtensions::ReloadDataWithDeselect(_list);
    if (!_staysInPlace)
        _list->JumpTo(GetTabbedPageContent()->IsLow() ? 1 : 0); // a low screen starts below the introduction
}

Routine MarketSubPageContent::LoadListings() {
    const ItemFilter& filter = ItemFilter::Instance();
    GetInventoryItemsRequest request;
    request.filter.itemClass = {filter.SelectedItemClass()};
    request.filter.currency = {filter.SelectedCurrencyType()};
    request.filter.status = {ItemFilterStatus::Listed};
    request.sort = GetInventoryItemsRequest::Sort::PriceAsc;
    // The data source keeps count of the pages, so each call asks for the one it needs next.
    request.page = _listings.Page();
    auto listings = co_await AppOf(*this).Client<RemoteMarketManager>().GetInventoryItems(request);
    // A failure is only reported to the loader. The products and the listings loaded so far
    // remain.
    if (listings.success)
        _listings.UpsertPage(std::move(listings.success->responseObject));
    else if (listings.failure)
        _loader->Fail(*listings.failure);
}

// Shows the purchase among the player's own items.
void MarketSubPageContent::OnPurchaseSuccess() {
    TabbedPageContent* page = GetTabbedPageContent();
    // Without a tab for the player's own items there is nowhere to show the purchase, so the
    // market is loaded again, which also renews the list of owned products.
    if (page->HeaderButtonForSubPageData(SubPageData::MyItemsPageData))
        MyItemsSubPageContent::CelebrateIn(*page);
    else
        ReloadPage();
    // Shop::Buy() leaves this empty if the product has no item that can be previewed. There is no
    // reward to show then.
    if (!_shop->OrderedItem())
        return;
    ModalDisplayer& modals = *GetPulloutMenu()->modalDisplayer;
    auto& modal = modals.Create<RewardModal>("RewardModal");
    modal.ConfigureBought(*_shop->OrderedItem());
    modals.DisplayModal(modal);
}

// Searches by id, not by position, because this runs an update after the offer has ended and the
// products may have been replaced by then. An id that is no longer there removes nothing.
void MarketSubPageContent::OnItemProductExpired(const StoreProduct& product) {
    std::erase_if(_storeProducts, [id = product.id](const StoreProduct& each) { return each.id == id; });
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

// Expects an index from 0 to below GetNumberOfCells(). With 3 products and 5 listings there are 9
// rows: row 0 is the introduction, row 3 has index 2 and is the last product, and row 4 has index
// 3, which is past the products and becomes listing 3 - 3 = 0.
MarketSubPageContent::RowPlace MarketSubPageContent::PlaceOf(int dataIndex) const {
    if (dataIndex == 0)
        return {RowKind::Info};
    const size_t index = static_cast<size_t>(dataIndex) - 1;
    if (index < _storeProducts.size())
        return {RowKind::Product, index};
    return {RowKind::Listing, index - _storeProducts.size()};
}

// Both the height and the cell of a row are looked up by this name, so they can't refer to
// different templates.
std::string_view MarketSubPageContent::TemplateOf(RowKind kind) {
    switch (kind) {
    case RowKind::Info:
        return "about_row";
    case RowKind::Product:
        return "product_row";
    default:
        return "listing_row";
    }
}

int MarketSubPageContent::GetNumberOfCells(ScrollList&) {
    // The 1 is the introduction, which stays even if nothing is for sale.
    return 1 + static_cast<int>(_storeProducts.size() + _listings.CellItems().size());
}

float MarketSubPageContent::GetCellViewSize(ScrollList& list, int dataIndex) {
    return list.HeightOf(TemplateOf(PlaceOf(dataIndex).kind));
}

CellView& MarketSubPageContent::GetCellView(ScrollList& list, int dataIndex) {
    const RowPlace place = PlaceOf(dataIndex);
    switch (place.kind) {
    case RowKind::Product:
        return ProductCell(list, _storeProducts[place.index]);
    case RowKind::Listing:
        return ListingCell(list, _listings.CellItems()[place.index]);
    default:
        auto& row = list.TakeCell<IconTextCell>(TemplateOf(place.kind));
        row.text->SetTerm(ItemFilter::Instance().IsRingsFilter() ? "Pullout/Market/RINGS_INFO"
                                                                 : "Pullout/Market/RABBITS_INFO");
        return row;
    }
}

CellView& MarketSubPageContent::ProductCell(ScrollList& list, const StoreProductWithClassProduct& product) {
    auto& row = list.TakeCell<ItemProductCell>(TemplateOf(RowKind::Product));
    // Compares product ids with those that came in the same answer, so the mark is as old as the
    // products themselves.
    const bool isOwned = std::ranges::count(_ownedProducts, product.id) > 0;
    row.Configure(product, *_shop, _ringPreviews, isOwned, [this](const StoreProduct& expired) {
        // Waits for the next update, because removing the product also refills this row, whose callback is still
        // running.
        BehaviourExtensions::OnUpdate(*this, [this, expired] { OnItemProductExpired(expired); });
    });
    return row;
}

CellView& MarketSubPageContent::ListingCell(ScrollList& list, const InventoryItem& item) {
    auto& row = list.TakeCell<UserItemProductCell>(TemplateOf(RowKind::Listing));
    row.Configure(item, _shop, _ringPreviews);
    GraphicButton& seller = row.SellerButton();
    // A reused row may still have the handler of its earlier listing, and a press would then open
    // that seller's profile as well.
    seller.onClick.Clear();
    // Keeps the id by value, because the listings can be cleared while the row is still on screen.
    seller.onClick.AddForever([this, id = item.user] { OnSellerPressed(id); });
    return row;
}

// Opens the seller's profile with all their items.
void MarketSubPageContent::OnSellerPressed(const std::string& userId) {
    // The callback holds the menu instead of `this`, because the answer comes later and the
    // profile takes the place of this page.
    PulloutMenuExtensions::FetchAndDisplayProfile(
        *this, userId, [menu = GetPulloutMenu()](const GetProfileResponse& profile) {
            UserAppSession::AddButtonPressEvent(
                "USER_RABBIT_PRODUCT_CELL",
                {{"location", "MARKET"}, {"usernameDisplay", profile.user.usernameDisplay}});
            // The cast gives null if the page now shown has no tabs, and then the profile stays on
            // its first view.
            if (auto* page = ComponentCast<TabbedPageContent>(*menu->Page().PageContent()))
                page->SelectSubPageData(SubPageData::PlayerItemsPageData);
        });
}

} // namespace warren
