#pragma once

#include "backend/items/PurchaseCoordinator.h"
#include "backend/records/Encounter.h"
#include "ui/panels/ModalDisplayer.h"

#include <functional>
#include <string>
#include <string_view>

namespace warren {

// Offers one item, at one or two prices. The player must confirm the purchase by a second press.
//
//     auto& modal = Modals().Create<EncounterRabbitOfferModal>("EncounterRabbitOfferModal");
//     modal.Configure(*encounter.rabbitOffer);
//     modal.onPurchaseSuccess.AddForever([this](const IStoreProduct&) { ... });
//     Modals().DisplayModal(modal);
class EncounterOfferModal : public Modal, public IPurchaseCoordinatorDelegate {
public:
    Event<const IStoreProduct&> onPurchaseSuccess;
    Event<> onProductRefreshRequired; // raised if the offer has changed, or is sold out
    Event<> onGemsMissing;            // raised if the player has too few gems for the price

    virtual void Configure(const Encounter::Offer& offer);

    void OnCreate() override;
    void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                            const RequestFailureInfo& failure) override;
    void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message,
                          const PurchaseResponse& response) override;
    void RedeemComplete(const StoreProduct& product) override;

private:
    void OfferFor(Button& button, const StoreProduct& product);
    void AskToConfirm(const StoreProduct& product);
    void Buy(const StoreProduct& product) const;
    static void SetButton(Button& button, std::string_view term, std::function<void()> action);
    static void SetPrice(const Button& button, const StoreProduct& product);

    Encounter::Offer _offer;
    Button* _secondaryBuyButton = nullptr;
    PurchaseCoordinator* _purchases = nullptr;
};

class EncounterRabbitOfferModal final : public EncounterOfferModal {
public:
    void Configure(const Encounter::Offer& offer) override;
};

// Adds a preview of the player's own rabbit with the ring.
class EncounterRingOfferModal final : public EncounterOfferModal {
public:
    void Configure(const Encounter::Offer& offer) override;
};

} // namespace warren
