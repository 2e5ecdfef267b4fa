#pragma once

#include "backend/items/Purchaser.h"
#include "engine/Component.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace warren {

class RemoteInventoryManager;

// Implemented by pages that sell something.
class IPurchaseCoordinatorDelegate {
public:
    virtual ~IPurchaseCoordinatorDelegate() = default;
    // `purchase` is null if the player buys from another player, or if no purchase has been created yet.
    virtual void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                                    const RequestFailureInfo& failure) = 0;
    // Called after a purchase. If the message is empty, the page shows its default message.
    virtual void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message,
                                  const PurchaseResponse& response) = 0;
    virtual void RedeemComplete(const StoreProduct& product) = 0;
};

// Carries out a purchase step by step, and reports the result to the page. Reports nothing once this component is
// disabled.
class PurchaseCoordinator final : public Component {
public:
    // The interface is blocked as long as this object exists.
    using Activity = std::shared_ptr<void>;

    IPurchaseCoordinatorDelegate* delegate = nullptr;
    std::function<Activity()> displayActivity;

    void Configure(RemotePurchaseManager& purchases, RemoteInventoryManager& inventory);

    // Buys a product of the game. Free products are redeemed immediately.
    void PurchaseProduct(std::shared_ptr<IPurchaser> purchaser, StoreProduct storeProduct,
                         std::string subStoreProductId = {});
    // Buys an item from another player, for the price of its listing.
    void PurchaseUserItem(InventoryItem item);

    void OnDisable() override { _activity.reset(); }

private:
    // Tasks that run in the background, and report to the delegate.
    Task<bool> Buy(std::shared_ptr<IPurchaser> purchaser, StoreProduct product, std::string subStoreProductId);
    Task<bool> Redeem(StoreProduct product);
    Task<bool> BuyUserItem(InventoryItem item);

    void Fail(const Purchase* purchase, const IStoreProduct& product, const RequestFailureInfo& failure);

    Ref<RemotePurchaseManager> _purchases;
    Ref<RemoteInventoryManager> _inventory;
    std::optional<Purchase> _activePurchase;
    Activity _activity;
};

} // namespace warren
