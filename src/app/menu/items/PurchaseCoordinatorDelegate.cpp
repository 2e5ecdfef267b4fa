#include "app/menu/items/PurchaseCoordinatorDelegate.h"

#include "app/menu/FailureText.h"
#include "backend/records/UserAppSession.h"
#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/keys/FormNavigation.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void PurchaseCoordinatorDelegate::PurchaseStepFailed(const Purchase*, const IStoreProduct& product,
                                                     const RequestFailureInfo& failure) {
    constexpr int NotFound = 404;
    if (failure.Is(RequestError::Code::Cancelled))
        return;
    FailureText::Display(*GetComponent<PulloutPageContent>()->GetPulloutPage(), failure);
    if (!failure.error)
        return;
    const std::string error = ToJson(*failure.error);
    LogError(*this, "Failed to purchase: " + error);
    if (failure.Is(RequestError::Code::InsufficientFunds) && product.AskingPrice().currencyType != CurrencyType::Gold)
        return;
    if (failure.Is(RequestError::Code::InvalidPrice) || failure.statusCode == NotFound) {
        onProductRefreshRequired.Raise();
        return;
    }
    UserAppSession::AddErrorEvent("PURCHASE", {{"error", error}});
}

void PurchaseCoordinatorDelegate::PurchaseComplete(const Purchase*, const IStoreProduct& product,
                                                   const std::string& message) {
    SelectDefault();
    product.GetDisplayName(this, [this, message](const std::string& name) {
        DisplaySuccess(message.empty() ? Format("Store/ITEM_PURCHASED_FORMAT", name) : message);
    });
    onPurchaseSuccess.Raise(product);
}

void PurchaseCoordinatorDelegate::RedeemComplete(const StoreProduct& product) {
    SelectDefault();
    DisplaySuccess(Format("Store/ITEM_REDEEMED_FORMAT", product.displayName));
}

void PurchaseCoordinatorDelegate::SelectDefault() const {
    if (FormNavigation* form = GetComponent<PulloutPageContent>()->GetFormNavigation())
        form->BeginSelection();
}

void PurchaseCoordinatorDelegate::DisplaySuccess(const std::string& text) const {
    if (!displaySuccessNotification)
        return;
    GetComponent<PulloutPageContent>()->GetPulloutPage()->Toast().DisplaySuccessText(text, PulloutPage::ToastDuration);
    if (const auto& play = MediaOf(*this).playImpact)
        play(Impact::Light);
}

std::string PurchaseCoordinatorDelegate::Format(std::string_view term, const std::string& name) const {
    constexpr std::string_view Place = "{0}";
    std::string text(MediaOf(*this).terms.Get(term));
    const size_t place = text.find(Place);
    return place == text.npos ? text : text.replace(place, Place.size(), name);
}

} // namespace warren
