#pragma once

#include "backend/items/Purchaser.h"
#include "engine/Component.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace warren {

class RemoteInventoryManager;

// The page on which something is bought.
class IPurchaseCoordinatorDelegate {
public:
    virtual ~IPurchaseCoordinatorDelegate() = default;
    // There is no purchase when a player sells.
    virtual void PurchaseStepFailed(const Purchase* purchase, const IStoreProduct& product,
                                    const RequestFailureInfo& failure) = 0;
    // An empty message leaves it to the page to say that all went well.
    virtual void PurchaseComplete(const Purchase* purchase, const IStoreProduct& product, const std::string& message,
                                  const PurchaseResponse& response) = 0;
    virtual void RedeemComplete(const StoreProduct& product) = 0;
};

// Buys something, step by step, and tells the page how it went. The page hears nothing more once this is switched off.
class PurchaseCoordinator final : public Component {
public:
    // Covers the interface until it is dropped.
    using Activity = std::shared_ptr<void>;

    IPurchaseCoordinatorDelegate* delegate = nullptr;
    std::function<Activity()> displayActivity;

    void Configure(RemotePurchaseManager& purchases, RemoteInventoryManager& inventory);

    // From the game. Whatever costs nothing is redeemed at once.
    void PurchaseProduct(std::shared_ptr<IPurchaser> purchaser, StoreProduct storeProduct,
                         std::string subStoreProductId = {});
    // From another player, at the price of the listing.
    void PurchaseUserItem(InventoryItem item);

    void OnDisable() override { _activity.reset(); }

private:
    // Each runs on by itself.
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
