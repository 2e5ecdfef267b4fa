/*
 * Leads from a pressed button to a running purchase. OnBuyPressed() combines the product, an
 * optional sub-product and the purchaser for the currency into an order. An order in a soft
 * currency must be within reach and confirmed on the page's action sheet, while others are bought
 * at once. Buy() then remembers the item and passes the order to the coordinator, which reports
 * the result to the delegate on the same object. AddTo() creates all three components together,
 * since the shop looks up the other two when it is created.
 */
#include "app/menu/items/Shop.h"

#include "app/items/ItemExtensions.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/collection/UserItemCollectionSubPageContent.h"
#include "app/menu/items/BuyButton.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "backend/items/PurchaseCoordinator.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/PriceExtensions.h"
#include "backend/records/UserData.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutPage.h"

#include <optional>

namespace warren {

namespace {

// Gives access to the price and the name without regard to the kind of product. The reference
// points into `product` and is valid only as long as that is.
const IStoreProduct& AsStoreProduct(const Purchasable& product) {
    return std::visit([](const auto& kind) -> const IStoreProduct& { return kind; }, product);
}

// The item to preview before the purchase. Empty if the product is no rabbit or ring.
std::optional<ItemInfo> ItemOf(const Purchasable& product, const std::string& subStoreProductId) {
    if (const auto* listing = std::get_if<InventoryItem>(&product))
        return listing->GetItemInfo();
    if (const auto* listing = std::get_if<UserMarketProduct>(&product))
        return listing->itemInfo;
    // A sub-product, if one is chosen, decides which item is shown. Otherwise the product must be
    // a StoreProduct here, as std::get throws for any other kind.
    const std::string& id = subStoreProductId.empty() ? std::get<StoreProduct>(product).id : subStoreProductId;
    // Asks only the cache, so an item that isn't there counts as none and the purchase goes on
    // without a preview.
    const Item* item = RemoteItemManager::GetCachedItem(id);
    return item ? std::optional<ItemInfo>(*item) : std::nullopt;
}

std::string PriceOf(const IStoreProduct& product, const Shop& shop) {
    return PriceExtensions::ToRichTextFormattedPriceString(product, MediaOf(shop).palette.darkTextColor);
}

// Converts an item that is for sale outside the market, for example in a notification.
InventoryItem ToInventoryItem(const UserMarketProduct& product) {
    InventoryItem item(product.itemInfo);
    item.id = product.inventoryItem;
    item.user = product.user;
    item.isEquipped = product.isEquipped;
    item.itemClass = product.itemClass;
    // The price and the origin belong to the listing, so both optional parts have to be created
    // before they can be filled.
    UniversalListing& listing = item.universalListing.emplace();
    listing.origin = product.origin;
    Web2Price& price = listing.web2Price.emplace();
    price.amount = product.AskingPrice().amount;
    price.currencyType = product.AskingPrice().currencyType;
    // A missing fee counts as 0.
    price.marketFee = product.marketFee.value_or(0);
    return item;
}

} // namespace

// The order matters: the shop comes last, because its OnCreate() fetches the coordinator and the
// delegate from the same object.
Shop& Shop::AddTo(PulloutPageContent& page) {
    page.Owner().AddComponent<PurchaseCoordinator>();
    page.Owner().AddComponent<PurchaseCoordinatorDelegate>();
    return page.Owner().AddComponent<Shop>();
}

void Shop::OnCreate() {
    _page = GetComponent<PulloutPageContent>();
    _results = GetComponent<PurchaseCoordinatorDelegate>();
    _coordinator = GetComponent<PurchaseCoordinator>();
    App& app = AppOf(*this);
    _coordinator->Configure(app.Client<RemotePurchaseManager>(), app.Client<ZBPRemoteInventoryManager>());
    _coordinator->delegate = _results;
    // Finds the canvas when an activity begins, not now, and gives the coordinator shared
    // ownership of the guard.
    _coordinator->displayActivity = [this]() -> PurchaseCoordinator::Activity {
        Canvas& canvas = *GetComponent<Element>()->GetCanvas();
        return std::make_shared<ActivityView::Guard>(ActivityView::DisplayOverAll(canvas));
    };
}

void Shop::OnBuyPressed(const Purchasable& product, Button* buyButton, const std::string& subStoreProductId) {
    Toast::Dismiss(); // hides an earlier message that a price is too high
    // `buyButton` may be null, and then the form keeps its default selection.
    if (FormNavigation* form = _page->GetFormNavigation(); form && buyButton)
        form->defaultSelection = buyButton;
    const IStoreProduct& asked = AsStoreProduct(product);
    const CurrencyType currency = asked.AskingPrice().currencyType;
    const Order order = {product, subStoreProductId, _purchaserFactory.PurchaserForCurrencyType(currency)};
    // Currencies that aren't soft skip both the check of the player's means and the sheet.
    if (!CurrencyTypeExtensions::IsSoftCurrency(currency)) {
        Buy(order);
        return;
    }
    if (!BuyButton::IsWithinReach(asked.AskingPrice())) {
        BuyButton::TellWhatIsMissing(asked);
        return;
    }
    // The name may arrive later, so the callback keeps its own copy of the order. The sheet opens
    // once the name is known.
    asked.GetDisplayName(this, [this, order](const std::string& name) { DisplayConfirmBuyActionSheet(order, name); });
}

void Shop::OnOwnedPressed(const StoreProduct& product, Button* buyButton, const std::string& subStoreProductId) {
    // If the item isn't known, an empty ItemInfo takes its place and the sheet still opens.
    const ItemInfo item = ItemOf(product, subStoreProductId).value_or(ItemInfo());
    PulloutActionSheet& sheet = _page->GetPulloutPage()->ActionSheet();
    // The first button leads to the player's own items, the second to another purchase. The first
    // needs a page with tabs, because the cast in it isn't checked.
    sheet.Configure(
        [this, item](PulloutActionSheet& asked) {
            asked.Dismiss();
            MyItemsSubPageContent::OpenIn(static_cast<TabbedPageContent&>(*_page), item);
        },
        [this, product, button = Ref(buyButton), subStoreProductId](PulloutActionSheet& asked) {
            // Dismissed before the purchase goes on, because OnBuyPressed() may need the same
            // sheet for its confirmation.
            asked.Dismiss(0);
            OnBuyPressed(product, button.Get(), subStoreProductId);
        });
    ItemExtensions::GetFormattedName(item, *this, true,
                                     [&sheet](const std::string& name) { sheet.Text().SetRichText(name); });
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm(ItemClassExtensions::ToWearTerm(item.itemClass));
    // Hides the button just for the rabbit that is already equipped. For other classes it always
    // stays, as only the rabbit's skin is compared.
    sheet.SetPrimaryButtonActive(item.itemClass != ItemClass::Rabbit ||
                                 item.skinName != UserData::Current().equippedRabbit.skinName);
    auto& buyAnother = Child<Label>(sheet.SecondaryButton(), "text");
    buyAnother.SetTerm("Store/BUY_ANOTHER");
    buyAnother.SetRichParam("DISPLAY_PRICE", PriceOf(product, *this));
    ItemExtensions::DisplayItemPreview(sheet, item);
    sheet.Display();
}

// Buys without the confirmation and without checking whether the price is within reach, so callers
// have to settle both beforehand.
void Shop::Buy(const StoreProduct& product) {
    Buy({product, {}, _purchaserFactory.PurchaserForCurrencyType(product.AskingPrice().currencyType)});
}

void Shop::DisplayConfirmBuyActionSheet(const Order& order, const std::string& displayName) {
    PulloutActionSheet& sheet = _page->GetPulloutPage()->ActionSheet();
    sheet.Configure([this, order](PulloutActionSheet& asked) {
        Buy(order);
        asked.Dismiss();
    });
    sheet.Text().SetTerm("Store/BUY_PRODUCT");
    sheet.Text().SetParam("DISPLAY_NAME", displayName);
    sheet.Text().SetRichParam("DISPLAY_PRICE", PriceOf(AsStoreProduct(order.product), *this));
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm("Store/BUY");
    // A product without a known item is confirmed by its name and price alone.
    if (const auto item = ItemOf(order.product, order.subStoreProductId))
        ItemExtensions::DisplayItemPreview(sheet, *item);
    sheet.Display();
}

void Shop::Buy(const Order& order) {
    // Stored before the purchase starts, so that a listener for its success can read it through
    // OrderedItem(). The next order overwrites it, even with an empty value.
    _orderedItem = ItemOf(order.product, order.subStoreProductId);
    // The game's products need the purchaser and the sub-product. Players' listings use neither,
    // and both kinds of them reach the coordinator as an InventoryItem, if necessary after a
    // conversion.
    if (const auto* product = std::get_if<StoreProduct>(&order.product))
        _coordinator->PurchaseProduct(order.purchaser, *product, order.subStoreProductId);
    else if (const auto* item = std::get_if<InventoryItem>(&order.product))
        _coordinator->PurchaseUserItem(*item);
    else
        _coordinator->PurchaseUserItem(ToInventoryItem(std::get<UserMarketProduct>(order.product)));
}

} // namespace warren
