#pragma once

#include "backend/items/PurchaseCoordinator.h"
#include "engine/Event.h"

namespace warren {

// Tells the player on his page how a purchase has ended.
class PurchaseCoordinatorDelegate final : public Component, public IPurchaseCoordinatorDelegate {
public:
    bool displaySuccessNotification = true; // a page may show what was bought in its own way

    Event<const IStoreProduct&> onPurchaseSuccess;
    Event<> onProductRefreshRequired; // it is no longer sold like that

    void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                            const RequestFailureInfo& failure) override;
    void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message) override;
    void RedeemComplete(const StoreProduct& product) override;

private:
    void SelectDefault() const;
    void DisplaySuccess(const std::string& term, const std::string& name) const;
};

} // namespace warren
