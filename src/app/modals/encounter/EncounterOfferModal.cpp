#include "app/modals/encounter/EncounterOfferModal.h"

#include "app/items/ItemSkeletonGraphic.h"
#include "app/items/RarityExtensions.h"
#include "backend/items/RemotePurchaseManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/PriceExtensions.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "engine/RecordJson.h"
#include "engine/text/Markup.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ActivityView.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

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
    App& app = *App::Instance();
    _purchases = &Owner().AddComponent<PurchaseCoordinator>();
    _purchases->Configure(app.Client<RemotePurchaseManager>(), app.Client<ZBPRemoteInventoryManager>());
    _purchases->delegate = this;
    // Over the whole screen: whoever closed the modal now would leave a purchase half done.
    _purchases->displayActivity = [] {
        return std::make_shared<ActivityView::Guard>(App::Instance()->DisplayActivityView());
    };
}

std::string EncounterOfferModal::Text(std::string_view term, std::string_view place, std::string_view value) const {
    std::string text(MediaOf(*this).terms.Get(term));
    const size_t at = text.find(place);
    return at == text.npos ? text : text.replace(at, place.size(), value);
}

std::string EncounterOfferModal::PriceText(std::string_view term, const StoreProduct& product) const {
    return Text(term, "{PRICE}",
                CurrencyTypeExtensions::AppendCurrencySprite(Markup::Escape(product.FormattedDisplayPrice()),
                                                             product.currencyType));
}

void EncounterOfferModal::SetButton(Button& button, const std::string& richText, std::function<void()> action) const {
    Child<Label>(button, "text").SetRichText(richText);
    button.onClick.Clear();
    button.onClick.AddForever(std::move(action));
}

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
    ButtonExtensions::MakeGoldButton(*_secondaryBuyButton);
}

void EncounterOfferModal::OfferFor(Button& button, const StoreProduct& product) {
    SetButton(button, PriceText("Modal/BUY_FOR", product), [this, product] { AskToConfirm(product); });
}

void EncounterOfferModal::AskToConfirm(const StoreProduct& product) {
    SetButton(ActionButton(), PriceText("Modal/CONFIRM_BUY_FOR", product), [this, product] { Buy(product); });
    SetButton(*_secondaryBuyButton, Text("BACK", {}, {}), [this] { Configure(Encounter::Offer(_offer)); });
    ButtonExtensions::MakeButterButton(*_secondaryBuyButton);
    _secondaryBuyButton->Owner().SetActive(true);
}

void EncounterOfferModal::Buy(const StoreProduct& product) const {
    _purchases->Purchase(PurchaserFactory().PurchaserForCurrencyType(product.currencyType), product,
                         _offer.subStoreProduct);
}

void EncounterOfferModal::PurchaseComplete(const Purchase*, const IStoreProduct& product, const std::string& message) {
    Toast::DisplayPurchase(product, *this, message);
    const CanvasMedia& media = MediaOf(*this);
    if (media.playSound)
        media.playSound("gift_special");
    if (media.playImpact)
        media.playImpact(Impact::Light);
    onPurchaseSuccess.Raise(product);
}

void EncounterOfferModal::RedeemComplete(const StoreProduct& product) {
    Toast::DisplaySuccess("Store/ITEM_REDEEMED_FORMAT", product.displayName);
}

void EncounterOfferModal::PurchaseStepFailed(const Purchase*, const IStoreProduct&, const RequestFailureInfo& failure) {
    constexpr int NotFound = 404;
    if (failure.Is(RequestError::Code::Cancelled))
        return;
    Toast::DisplayFailure(failure);
    if (failure.Is(RequestError::Code::InvalidPrice) || failure.Is(RequestError::Code::SoldOut) ||
        failure.statusCode == NotFound)
        onProductRefreshRequired.Raise();
    else if (failure.error && !failure.Is(RequestError::Code::InsufficientFunds))
        UserAppSession::AddErrorEvent("PURCHASE", {{"error", ToJson(*failure.error)}});
}

void EncounterRabbitOfferModal::Configure(const Encounter::Offer& offer) {
    EncounterOfferModal::Configure(offer);
    std::string description = Text("Modal/RABBIT_DESC", {}, {});
    if (offer.remainingSupply > 0) // others never run out
        description += "\n\n" + Text("Modal/WHILE_SUPPLIES_LAST", "{COUNT}", std::to_string(offer.remainingSupply));
    DescriptionText().SetText(description);
}

void EncounterRingOfferModal::Configure(const Encounter::Offer& offer) {
    EncounterOfferModal::Configure(offer);
    ItemSkeletonGraphic::In(*this, "preview").DisplayRingPreview(UserData::Current().equippedRabbit, ItemOf(offer));
}

} // namespace warren
