#pragma once

#include "backend/items/PurchaseCoordinator.h"
#include "engine/Event.h"

namespace warren {

// Tells the player on his page how a purchase has ended.
class PurchaseCoordinatorDelegate final : public Component, public IPurchaseCoordinatorDelegate {
public:
    Event<const IStoreProduct&> onPurchaseSuccess;
    Event<> onProductRefreshRequired; // it is no longer sold like that

    void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                            const RequestFailureInfo& failure) override;
    void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message,
                          const PurchaseResponse& response) override;
    void RedeemComplete(const StoreProduct& product) override;

    // What is heard and felt, wherever he buys.
    static void Celebrate(const Component& buyer);

private:
    void OnSuccess() const;
};

} // namespace warren
