/*
 * Loads the store products for two item classes and lists them as rows with a buy button.
 * PageLoader runs Fetch when the page starts, when BeginWith asks for another order and after a
 * purchase through the shop. Fetch gathers the offers first and then rebuilds the rows through
 * Show.
 */
#include "app/menu/hints/HintsPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/items/BuyButton.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "backend/items/RemoteItemManager.h"
#include "core/BehaviourExtensions.h"
#include "core/TransformExtensions.h"
#include "shell/App.h"
#include "shell/menu/PageLoader.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

namespace warren {

void HintsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _shop = &Shop::AddTo(*this);
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
}

void HintsPageContent::BeginWith(std::string_view itemClass) {
    _beginsWithSlowTime = itemClass == ItemClass::SlowTime;
    // Before OnStart there is no loader yet. Then the flag alone is enough, because OnStart begins
    // the first load and Fetch reads it.
    if (_loader)
        _loader->Begin();
}

void HintsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    _loader = &Owner().AddComponent<PageLoader>();
    _loader->fetch = [this] { return Fetch(); };
    // Reloads the page, because the player can afford less now.
    _shop->Results().onPurchaseSuccess.AddForever([this](const IStoreProduct&) { _loader->Begin(); });
    _loader->Begin();
}

Routine HintsPageContent::Fetch() {
    std::array<std::pair<std::string_view, std::string_view>, 2> kinds = {
        {{ItemClass::Hint, "ui/things/hint"}, {ItemClass::SlowTime, "ui/things/slow_time"}}};
    // The order of this array decides both the order of the requests and the order of the rows.
    if (_beginsWithSlowTime)
        std::ranges::reverse(kinds);
    std::vector<std::pair<StoreProduct, std::string_view>> offers;
    for (const auto& [itemClass, icon] : kinds) {
        const auto response = co_await AppOf(*this).Client<RemoteItemManager>().GetStoreProducts(
            itemClass, {CurrencyType::Gold, CurrencyType::Gems}, this);
        if (!response.success) {
            _loader->OfferAnotherAttempt(response.failure.value_or(RequestFailureInfo()));
            // Offers that were already received are still shown: if the first class loads and the
            // second fails, the page lists the first one and offers another attempt.
            break;
        }
        for (const StoreProduct& product : response.success->responseObject.storeProducts)
            offers.emplace_back(product, icon);
    }
    // Cleared after the requests have finished, so the old rows stay visible while a reload is
    // under way.
    TransformExtensions::DestroyChildren(Child<Element>(*this, "products").Owner());
    for (const auto& [product, icon] : offers)
        Show(product, icon);
    // Selects a button once the loading indicator has gone.
    BehaviourExtensions::OnUpdate(*this, [this] { SelectDefaultSelectable(); });
}

void HintsPageContent::Show(const StoreProduct& product, std::string_view icon) {
    const Element& area = Child<Element>(*this, "products");
    const Element& row = *area.GetCanvas()->Make("aid_row", &area.Owner()).GetComponent<Element>();
    Child<Picture>(row, "Icon").SetSprite(icon);
    // A product without a quantity counts as a single one and shows "× 1".
    Child<Label>(row, "Text").SetText("\u00d7 " + std::to_string(product.quantity.value_or(1)));
    auto& buy = Child<Button>(row, "Button");
    BuyButton::Configure(buy, product);
    // The product is captured by value, because the reference points into a list that ends with
    // Fetch.
    buy.onClick.AddForever([this, product, &buy] { _shop->OnBuyPressed(product, &buy); });
}

} // namespace warren
