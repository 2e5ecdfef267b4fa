#pragma once

#include "backend/items/PurchaseCoordinator.h"
#include "backend/records/Encounter.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

// Offers one item, perhaps at two prices. Nothing is bought by a single press.
//
//     auto& modal = Modals().Create<EncounterRabbitOfferModal>("EncounterRabbitOfferModal");
//     modal.Configure(*encounter.rabbitOffer);
//     modal.onPurchaseSuccess.AddForever([this](const IStoreProduct&) { ... });
//     Modals().DisplayModal(modal);
class EncounterOfferModal : public Modal, public IPurchaseCoordinatorDelegate {
public:
    Event<const IStoreProduct&> onPurchaseSuccess;
    Event<> onProductRefreshRequired; // it is no longer sold like that
    Event<> onGemsMissing;            // for that price

    virtual void Configure(const Encounter::Offer& offer);

    void OnCreate() override;
    void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                            const RequestFailureInfo& failure) override;
    void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message) override;
    void RedeemComplete(const StoreProduct& product) override;

protected:
    // In the player's language, with one place filled.
    std::string Text(std::string_view term, std::string_view place, std::string_view value) const;

private:
    void OfferFor(Button& button, const StoreProduct& product);
    void AskToConfirm(const StoreProduct& product);
    void Buy(const StoreProduct& product) const;
    void SetButton(Button& button, const std::string& richText, std::function<void()> action) const;
    std::string PriceText(std::string_view term, const StoreProduct& product) const;

    Encounter::Offer _offer;
    Button* _secondaryBuyButton = nullptr;
    PurchaseCoordinator* _purchases = nullptr;
};

class EncounterRabbitOfferModal final : public EncounterOfferModal {
public:
    void Configure(const Encounter::Offer& offer) override;
};

// Shows how the player's own rabbit would look with it.
class EncounterRingOfferModal final : public EncounterOfferModal {
public:
    void Configure(const Encounter::Offer& offer) override;
};

} // namespace warren
