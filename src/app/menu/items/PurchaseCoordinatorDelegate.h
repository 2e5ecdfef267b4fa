#pragma once

#include "backend/items/PurchaseCoordinator.h"
#include "engine/Event.h"

namespace warren {

// Tells the player how a purchase on this page has ended.
class PurchaseCoordinatorDelegate final : public Component, public IPurchaseCoordinatorDelegate {
public:
    Event<const IStoreProduct&> onPurchaseSuccess;
    Event<> onProductRefreshRequired; // raised if the offer has changed, or is gone

    void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                            const RequestFailureInfo& failure) override;
    void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message,
                          const PurchaseResponse& response) override;
    void RedeemComplete(const StoreProduct& product) override;

    // Plays the sound and the vibration for a purchase.
    static void Celebrate(const Component& buyer);

private:
    void OnSuccess() const;
};

} // namespace warren
