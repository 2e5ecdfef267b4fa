/*
 * Offers the builder items that the player hasn't unlocked yet, and sells them through the shop.
 * The loader runs FetchData(), which refills _products and reloads the list; the list then asks
 * for its rows by their index in _products. A successful purchase starts the loader again, as does
 * a request for a refresh. The wanted kind is kept in _wantedName, so it can be set before the
 * products have arrived: FetchData() tries again to scroll to it.
 */
#include "workshop/publishing/BuilderUpgradesPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/items/BuyButton.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "backend/StoreManagers.h"
#include "backend/records/Item.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "engine/text/TranslatedName.h"
#include "level/LocalBuilderItemManager.h"
#include "shell/App.h"
#include "shell/BuilderNavigator.h"
#include "shell/Program.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/pullout/PulloutPage.h"
#include "workshop/builder/KindPictures.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace warren {

namespace {

LocalBuilderItemManager::Item ItemOf(const StoreProduct& product) {
    return LocalBuilderItemManager::GetBuilderItemByStoreProductId(product.id);
}

// A product without a matching builder item counts as not locked and so never gets on the list.
// That's why the code for rows and pictures can use the result of ItemOf() without a check.
bool IsLocked(const StoreProduct& product) {
    const std::vector<std::string>& unlocked = ZBPUserAppData::Current().unlockedBuilderItemIds;
    const auto item = ItemOf(product);
    return item && std::ranges::find(unlocked, item->id) == unlocked.end();
}

} // namespace

// Both are defined here because the header only declares KindPictures, and the unique_ptr needs
// the complete type to delete it.
BuilderUpgradesPageContent::BuilderUpgradesPageContent() = default;
BuilderUpgradesPageContent::~BuilderUpgradesPageContent() = default;

void BuilderUpgradesPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    Child<Button>(*this, "create").onClick.AddForever([this] {
        UserAppSession::AddButtonPressEvent("CREATE_LEVEL", {{"location", Owner().name}});
        (void)AppOf(*this).Builder()->CreateLevel();
    });
    Child<Button>(*this, "levels").onClick.AddForever([this] { ShowOwnLevels(); });
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    // Has to be set before OnStart() begins the first load.
    _loader->fetch = [this] { return FetchData(); };
    _loader->ShowIn(*_list, *this);
    _shop = &Shop::AddTo(*this);
    _shop->Results().onPurchaseSuccess.AddForever([this](const IStoreProduct&) { _loader->Begin(); });
    _shop->Results().onProductRefreshRequired.AddForever([this] { _loader->Begin(); });
}

void BuilderUpgradesPageContent::OnStart() {
    PulloutPageContent::OnStart();
    GetPulloutPage()->DisplayBackButton([this] { ShowOwnLevels(); });
    _loader->Begin();
}

void BuilderUpgradesPageContent::ShowOwnLevels() const {
    ProfilePageContent::DisplayOwnLevels(*GetPulloutMenu());
}

Routine BuilderUpgradesPageContent::FetchData() {
    const auto result =
        co_await AppOf(*this).Client<RemoteStoreCatalogManager>().GetStore({ItemClass::BuilderItem}, this);
    // Cleared only once the answer is there, so the rows on display keep their products during the
    // wait. After a failure the list is reloaded empty.
    _products.clear();
    if (result.failure)
        _loader->Fail(*result.failure);
    if (result.success) {
        if (const auto* offers = result.success->responseObject.storeProductsByItemClass.Find(ItemClass::BuilderItem))
            std::ranges::copy_if(*offers, std::back_inserter(_products), IsLocked);
        // Translated before sorting, because the displayed name is part of the sort key.
        for (StoreProduct& product : _products)
            product.displayName = TranslatedName(MediaOf(*this).terms, product.displayName);
        // Gold comes first, since false sorts before true, then the lower price, then the name.
        // For example, 50 gold comes before 200 gold, and both come before a product for 10 of
        // another currency.
        std::ranges::stable_sort(_products, {}, [](const StoreProduct& product) {
            return std::tuple(product.currencyType != CurrencyType::Gold, product.price, product.displayName);
        });
        // Has to happen before the list is reloaded, because GetCellView() takes its sprites from
        // _pictures.
        DrawPictures();
        Child<Element>(*this, "nothing").Owner().SetActive(_products.empty());
    }
    ScrollListExtensions::ReloadDataWithDeselect(_list);
    // When the loader keeps the place in the list, scrolling to the wanted kind would undo that.
    if (!_loader->KeepsPlace())
        ShowWanted();
}

// Draws the sprites of all products. Once is enough, because a purchase only removes a product.
void BuilderUpgradesPageContent::DrawPictures() {
    // Before the first successful load there are no pictures, but no products either, so no row
    // asks for one.
    if (_pictures)
        return;
    std::vector<std::string> names;
    for (const StoreProduct& product : _products)
        names.push_back(ItemOf(product)->name);
    Program& program = AppOf(*this).GetProgram();
    _pictures = std::make_unique<KindPictures>(program.GetRenderer(), program.GetMedia(), Theme::Forest, names);
}

void BuilderUpgradesPageContent::Offer(PulloutMenuScene& scene, const std::string& entityName) {
    const PulloutPageData* upgrades = ZBPageData::BuilderUpgradesPageData();
    scene.DisplayPulloutMenu(upgrades);
    // The menu has to be displayed first, as the page is loaded in it. Without a page there is
    // nothing to scroll.
    if (auto* page = PulloutMenuExtensions::LoadPage<BuilderUpgradesPageContent>(scene.Menu(), upgrades))
        page->ScrollToEntity(entityName);
}

void BuilderUpgradesPageContent::ScrollToEntity(std::string entityName) {
    _wantedName = std::move(entityName);
    _list->ReloadData(); // otherwise, the row that was selected before would stay highlighted
    ShowWanted();
}

// Leaves the list where it is if the kind has no builder item, or if its product isn't listed, for
// example because it hasn't been loaded yet or is already unlocked.
void BuilderUpgradesPageContent::ShowWanted() {
    const auto item = LocalBuilderItemManager::GetBuilderItem(_wantedName);
    const auto wanted = item ? std::ranges::find(_products, item->storeProduct, &StoreProduct::id) : _products.end();
    if (wanted != _products.end())
        BeginAtRow(*_list, static_cast<int>(wanted - _products.begin()));
}

// -- The list

int BuilderUpgradesPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_products.size());
}

float BuilderUpgradesPageContent::GetCellViewSize(ScrollList& list, int) {
    return list.HeightOf("upgrade_row");
}

// The index has to be below GetNumberOfCells(), which is why each change of _products is followed
// by a reload.
CellView& BuilderUpgradesPageContent::GetCellView(ScrollList& list, int dataIndex) {
    const StoreProduct& product = _products[static_cast<size_t>(dataIndex)];
    const std::string entityName = ItemOf(product)->name;
    auto& row = list.TakeCell<CellView>("upgrade_row");
    Child<Picture>(row, "picture").SetSprite(_pictures->Find(entityName));
    Child<Element>(row, "highlight").Owner().SetActive(entityName == _wantedName);
    Child<Label>(row, "name").SetText(product.displayName);
    auto& buy = Child<Button>(row, "Button");
    BuyButton::Configure(buy, product);
    // The list may hand out a row that was used before. Without this, a click would also buy the
    // product that the row showed earlier.
    buy.onClick.Clear();
    // Holds its own copy of the product, because a reload clears _products while the row still
    // exists.
    buy.onClick.AddForever([this, product, &buy] { _shop->OnBuyPressed(product, &buy); });
    return row;
}

} // namespace warren
