/*
 * Turns the end of a purchase or redemption into feedback for the player and into events for the
 * page. A failure leads to a toast and, depending on its kind, to a log entry and an error event.
 * Both kinds of success go through OnSuccess() first, and then differ in their toast and in the
 * event that they raise.
 */
#include "app/menu/items/PurchaseCoordinatorDelegate.h"

#include "backend/PlayersLanguage.h"
#include "backend/records/UserAppSession.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Canvas.h"
#include "ui/keys/FormNavigation.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

void PurchaseCoordinatorDelegate::PurchaseStepFailed(const Purchase*, const IStoreProduct& product,
                                                     const RequestFailureInfo& failure) {
    // A cancelled purchase ends silently, without toast, log or error event.
    if (failure.Is(RequestError::Code::Cancelled))
        return;
    Toast::DisplayFailure(failure);
    if (!failure.error)
        return;
    const std::string error = ToJson(*failure.error);
    LogError(*this, "Failed to purchase: " + error);
    // The log above gets each failure that carries an error, but the error event is more
    // selective. Insufficient funds count only for gold, while an invalid price or an offer that
    // is gone is left out in any currency.
    if (failure.Is(RequestError::Code::InsufficientFunds) && product.AskingPrice().currencyType != CurrencyType::Gold)
        return;
    if (!failure.Is(RequestError::Code::InvalidPrice) && !failure.IsGone())
        UserAppSession::AddErrorEvent("PURCHASE", {{"error", error}});
}

void PurchaseCoordinatorDelegate::PurchaseComplete(const Purchase* purchase, const IStoreProduct& product,
                                                   const std::string& message, const PurchaseResponse& response) {
    OnSuccess();
    // Listeners of the app get the purchase and the response as well. Those of this page get just
    // the product.
    AppOf(*this).onPurchaseSuccess.Raise(purchase, product, response);
    onPurchaseSuccess.Raise(product);
    Toast::DisplayPurchase(product, *this, message);
}

void PurchaseCoordinatorDelegate::RedeemComplete(const StoreProduct& product) {
    OnSuccess();
    Toast::DisplaySuccess("Store/ITEM_REDEEMED_FORMAT", {"0", InPlayersLanguage(product.displayName)});
    onProductRefreshRequired.Raise(); // reloads the products, because the player can't redeem this one again
}

void PurchaseCoordinatorDelegate::OnSuccess() const {
    // Shop::OnBuyPressed() has made the pressed button the default of this form. Pages without
    // form navigation skip this.
    if (FormNavigation* form = GetComponent<PulloutPageContent>()->GetFormNavigation())
        form->BeginSelection();
    Celebrate(*this);
}

void PurchaseCoordinatorDelegate::Celebrate(const Component& buyer) {
    const CanvasMedia& media = MediaOf(buyer);
    // A canvas may come without sound or vibration, so each is tested before the call.
    if (media.playSound)
        media.playSound("gift_special");
    if (media.playImpact)
        media.playImpact(Impact::Light);
}

} // namespace warren
