/*
 * Sells an offered item in two steps on the same pair of buttons. Configure puts the prices on
 * them, a press on an affordable price leads to AskToConfirm, and the confirming press calls Buy.
 * The purchase coordinator then reports to this modal as its delegate, which turns the outcome
 * into toasts and events for the modal's owner. OnCreate must run before Configure, because it
 * looks up the secondary button that Configure uses.
 */
#include "app/modals/encounter/EncounterOfferModal.h"

#include "app/items/InventoryHeader.h"
#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "app/menu/items/BuyButton.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "backend/PlayersLanguage.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/PriceExtensions.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "engine/RecordJson.h"
#include "engine/text/Markup.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/panels/ActivityView.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

// Copies just the class and the skin, which the figures are configured with. The other fields keep
// their defaults.
ItemInfo ItemOf(const Encounter::Offer& offer) {
    ItemInfo item;
    item.itemClass = offer.itemClass;
    item.skinName = offer.skinName;
    return item;
}

} // namespace

void EncounterOfferModal::OnCreate() {
    Modal::OnCreate();
    _secondaryBuyButton = &Child<Button>(*this, "secondary_buy");
    Child<Element>(*this, "purse").Owner().AddComponent<InventoryHeader>();
    App& app = AppOf(*this);
    _purchases = &Owner().AddComponent<PurchaseCoordinator>();
    _purchases->Configure(app.Client<RemotePurchaseManager>(), app.Client<ZBPRemoteInventoryManager>());
    _purchases->delegate = this;
    // Blocks the whole screen: closing the modal now would leave the purchase half done.
    _purchases->displayActivity = [this] {
        return std::make_shared<ActivityView::Guard>(AppOf(*this).DisplayActivityView());
    };
}

// Gives a button a new role. The old action is cleared first, because otherwise a press on the
// confirm button would also run the earlier offer.
void EncounterOfferModal::SetButton(Button& button, std::string_view term, std::function<void()> action) {
    Child<Label>(button, "text").SetTerm(term);
    button.onClick.Clear();
    button.onClick.AddForever(std::move(action));
}

// Fills the PRICE parameter of the term that SetButton has set. The value is rich text because of
// the currency sprite, so the price itself is escaped, to keep its characters from being read as
// markup.
void EncounterOfferModal::SetPrice(const Button& button, const StoreProduct& product) {
    Child<Label>(button, "text")
        .SetRichParam("PRICE", CurrencyTypeExtensions::AppendCurrencySprite(
                                   Markup::Escape(product.FormattedDisplayPrice()), product.currencyType));
}

// Also serves as the way back from the confirmation, so it must set up everything that
// AskToConfirm changes, and must bear being called repeatedly.
void EncounterOfferModal::Configure(const Encounter::Offer& offer) {
    _offer = offer;
    ItemSkeletonGraphic::In(*this, "figure").Configure(ItemOf(offer), "side");
    HeaderText().SetTerm(RarityExtensions::ToFoundTitleTerm(offer.rarity, offer.itemClass));
    Child<Label>(*this, "stars").SetRichText(RarityExtensions::ToSpriteText(offer.rarity));
    if (offer.storeProduct)
        OfferFor(ActionButton(), *offer.storeProduct);
    _secondaryBuyButton->Owner().SetActive(offer.secondaryStoreProduct.has_value());
    if (offer.secondaryStoreProduct)
        OfferFor(*_secondaryBuyButton, *offer.secondaryStoreProduct);
}

// The product is captured by value, because the press comes long after this call.
void EncounterOfferModal::OfferFor(Button& button, const StoreProduct& product) {
    SetButton(button, "Modal/BUY_FOR", [this, product] {
        Toast::Dismiss(); // hides an earlier message that a price is too high
        // Tested at the press and not in advance, because the player's balance can change while
        // the modal is open.
        if (BuyButton::IsWithinReach(product.AskingPrice()))
            AskToConfirm(product);
        else
            BuyButton::TellWhatIsMissing(product);
    });
    SetPrice(button, product);
    BuyButton::Paint(button, product.AskingPrice(),
                     &button == _secondaryBuyButton ? ButtonColor::Gold : ButtonColor::Green);
}

void EncounterOfferModal::AskToConfirm(const StoreProduct& product) {
    GetComponent<Element>()->GetCanvas()->lastPress.Forget(); // a double click must not confirm the purchase
    // The confirmation is on the action button whichever price was chosen. After a press on the
    // secondary price, the action button carries that product, and the secondary one becomes the
    // way back.
    SetButton(ActionButton(), "Modal/CONFIRM_BUY_FOR", [this, product] { Buy(product); });
    SetPrice(ActionButton(), product);
    BuyButton::Paint(ActionButton(), product.AskingPrice(), ButtonColor::Green);
    // Calls the virtual Configure, so a derived modal refreshes its own parts too. The offer is
    // passed as a copy, because Configure assigns to _offer.
    SetButton(*_secondaryBuyButton, "BACK", [this] { Configure(Encounter::Offer(_offer)); });
    ButtonExtensions::MakeButterButton(*_secondaryBuyButton, MediaOf(*this).palette.darkTextColor);
}

// The currency of the chosen product decides who carries out the purchase. The offer's sub-product
// goes along with either price.
void EncounterOfferModal::Buy(const StoreProduct& product) const {
    _purchases->PurchaseProduct(PurchaserFactory().PurchaserForCurrencyType(product.currencyType), product,
                                _offer.subStoreProduct);
}

void EncounterOfferModal::PurchaseComplete(const Purchase* purchase, const IStoreProduct& product,
                                           const std::string& message, const PurchaseResponse& response) {
    Toast::DisplayPurchase(product, *this, message);
    PurchaseCoordinatorDelegate::Celebrate(*this);
    // The app hears of the purchase before the modal's owner. The modal's own event comes last, so
    // nothing here uses the modal after a listener has reacted, for instance by dismissing it.
    AppOf(*this).onPurchaseSuccess.Raise(purchase, product, response);
    onPurchaseSuccess.Raise(product);
}

// Just shows a message: onPurchaseSuccess is not raised from here.
void EncounterOfferModal::RedeemComplete(const StoreProduct& product) {
    Toast::DisplaySuccess("Store/ITEM_REDEEMED_FORMAT", {"0", InPlayersLanguage(product.displayName)});
}

void EncounterOfferModal::PurchaseStepFailed(const Purchase*, const IStoreProduct& product,
                                             const RequestFailureInfo& failure) {
    // The player cancelled the purchase and knows it, so there is no message.
    if (failure.Is(RequestError::Code::Cancelled))
        return;
    Toast::DisplayFailure(failure);
    // At most one branch runs. An outdated offer asks for a refresh, and missing funds raise
    // onGemsMissing unless the price is in gold. A lack of gold therefore falls through to the
    // last branch, and is logged if the failure carries an error.
    if (failure.Is(RequestError::Code::InvalidPrice) || failure.Is(RequestError::Code::SoldOut) || failure.IsGone())
        onProductRefreshRequired.Raise();
    else if (failure.Is(RequestError::Code::InsufficientFunds) &&
             product.AskingPrice().currencyType != CurrencyType::Gold)
        onGemsMissing.Raise();
    else if (failure.error)
        UserAppSession::AddErrorEvent("PURCHASE", {{"error", ToJson(*failure.error)}});
}

// The base fills the shared parts first. This also runs when the player goes back from the
// confirmation, through the virtual call there.
void EncounterRabbitOfferModal::Configure(const Encounter::Offer& offer) {
    EncounterOfferModal::Configure(offer);
    auto& supply = Child<Label>(*this, "supply");
    supply.Owner().SetActive(offer.remainingSupply > 0); // hidden if the number is 0, which means unlimited
    supply.SetParam("COUNT", std::to_string(offer.remainingSupply));
}

// Reads the equipped rabbit at each call, so the preview follows a change of rabbit the next time
// the modal is configured.
void EncounterRingOfferModal::Configure(const Encounter::Offer& offer) {
    EncounterOfferModal::Configure(offer);
    ItemSkeletonGraphic::In(*this, "preview").DisplayRingPreview(UserData::Current().equippedRabbit, ItemOf(offer));
}

} // namespace warren
