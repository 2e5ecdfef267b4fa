/*
 * Previews a listing, fetches the market's conditions and puts the item up for sale once the
 * player confirms. Configure stores the item and starts the loader; FetchData then reveals the
 * offer through ShowMarketInfo, with the fee already deducted. A confirmed sale goes to the
 * inventory manager, and success leads out through the stored callback. Going back hands the same
 * item and callback to the page for the price, so the way out survives a change of price.
 */
#include "app/menu/items/ConfirmSellItemPageContent.h"

#include "app/menu/items/SellItemPageContent.h"
#include "app/menu/items/UserItemProductCell.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/PriceExtensions.h"
#include "core/FloatExtensions.h"
#include "engine/ComponentCast.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/keys/FormNavigation.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

#include <utility>

namespace warren {

// Calculates in single precision, like the market.
int64_t ConfirmSellItemPageContent::FeeOf(int64_t price, float feeRate) {
    // Rounds up, so a fraction costs a whole unit: a price of 110 at a rate of 0.05 gives 5.5 and
    // a fee of 6. With double precision, the result could differ by one from what the market
    // charges.
    return FloatExtensions::CeilToInt(feeRate * static_cast<float>(price));
}

void ConfirmSellItemPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _listing = &Child<Element>(*this, "listing").Owner().AddComponent<UserItemProductCell>();
    _offer = &Child<Element>(*this, "offer").Owner();
    _offer->SetActive(false);
    _loader = &Owner().AddComponent<PageLoader>();
    // Only assigned here. Loading starts in Configure, because ShowMarketInfo needs the price of
    // the item.
    _loader->fetch = [this] { return FetchData(); };
    Child<Button>(*this, "cancel").onClick.AddForever([this] { OnBackPressed(); });
    Child<Button>(*this, "confirm").onClick.AddForever([this] { StartRoutine(OnConfirmSellPressed()); });
}

void ConfirmSellItemPageContent::Configure(const InventoryItem& item, std::function<void()> onLeave) {
    _item = item;
    _item.equippedRing.reset(); // the ring stays with the seller
    _onLeave = std::move(onLeave);
    _listing->Configure(_item, nullptr, nullptr);
    // The callback holds its own copies of the item and the way out, so it doesn't depend on this
    // page still existing when the price page opens.
    GetPulloutPage()->DisplayBackButton(*ZBPageData::SellItemPageData(), {},
                                        [item = _item, leave = _onLeave](PulloutPageContent& page) {
                                            if (auto* prices = ComponentCast<SellItemPageContent>(page))
                                                prices->Configure(item, leave);
                                        });
    _loader->Begin();
}

// Fetches the conditions of the market. The player can't confirm the sale before they are loaded.
Routine ConfirmSellItemPageContent::FetchData() {
    const auto market = co_await AppOf(*this).Client<RemoteItemManager>().GetMarketInfo(this);
    if (market.success)
        ShowMarketInfo(market.success->responseObject);
    // The offer stays hidden after a failure. The second callback is for leaving instead of trying
    // again, and it checks the reference because the page may be gone by then.
    if (market.failure)
        _loader->OfferAnotherAttempt(*market.failure, [self = Ref(this)] {
            if (self)
                self->OnBackPressed();
        });
}

void ConfirmSellItemPageContent::ShowMarketInfo(const GetMarketInfoResponse& market) const {
    constexpr float Percent = 100;
    auto& disclaimer = Child<Label>(*this, "disclaimer");
    // The rate is a fraction, so 0.05 is shown as 5. Rounding is needed because the product in
    // floating point can miss the whole number slightly.
    disclaimer.SetParam("FEE_PCT", std::to_string(FloatExtensions::RoundToInt(market.feeRate * Percent)));
    disclaimer.SetParam("DAYS", std::to_string(market.expirationDays));

    const Price price = _item.AskingPrice();
    // For a price of 110 and a fee of 6, the seller sees 104.
    const int64_t amount = price.amount - FeeOf(price.amount, market.feeRate);
    Child<Label>(*this, "you_receive")
        .SetRichParam("AMOUNT", PriceExtensions::ToRichTextFormattedPriceString(amount, price.currencyType,
                                                                                MediaOf(*this).palette.darkTextColor));
    _offer->SetActive(true);
    GetFormNavigation()->BeginSelection();
}

Routine ConfirmSellItemPageContent::OnConfirmSellPressed() {
    // Held in a local variable, so the indicator lasts until the routine ends, whichever way it
    // returns.
    const ActivityView::Guard busy = ActivityView::DisplayOverAll(*GetComponent<Element>()->GetCanvas());
    const auto listed = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().ListSale(_item, this);
    if (listed.failure)
        Toast::DisplayFailure(*listed.failure);
    // Without a success the page stays open, so the player can confirm again or go back.
    if (!listed.success)
        co_return;
    // No member may be used after this call.
    if (const auto leave = _onLeave) // copied, because calling it may destroy this page
        leave();
    // Shown after leaving, because a toast is placed on the page that is open.
    Toast::DisplaySuccess("Pullout/SellItem/SUCCESSFULLY_LISTED");
}

} // namespace warren
