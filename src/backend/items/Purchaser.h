#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Market.h"
#include "engine/OrderedMap.h"
#include "engine/Task.h"

#include <memory>
#include <optional>

namespace warren {

class RemotePurchaseManager;

// A payment method.
class IPurchaser {
public:
    struct Payment {
        std::optional<RequestFailureInfo> failure;
        OrderedMap<JsonText> data; // proof of the payment for the backend
    };

    virtual ~IPurchaser() = default;
    // The purchase data that this payment method adds.
    virtual Purchase PurchaseData() const = 0;
    virtual Task<std::optional<RequestFailureInfo>> InitializePurchaser(StoreProduct product) = 0;
    virtual Task<Payment> PayForPurchase(Purchase purchase, RemotePurchaseManager& manager) = 0;
    virtual void OnValidationComplete(const Purchase& purchase, const RequestResult<ValidateResponse>& result) = 0;
};

// Payment with gems or gold. The backend takes them when it validates the purchase.
class PellmontPurchaser final : public IPurchaser {
public:
    Purchase PurchaseData() const override;
    Task<std::optional<RequestFailureInfo>> InitializePurchaser(StoreProduct product) override;
    Task<Payment> PayForPurchase(Purchase purchase, RemotePurchaseManager& manager) override;
    void OnValidationComplete(const Purchase&, const RequestResult<ValidateResponse>&) override {}

private:
    StoreProduct _storeProduct;
};

class PurchaserFactory {
public:
    virtual ~PurchaserFactory() = default;
    virtual std::shared_ptr<IPurchaser> PurchaserForCurrencyType(CurrencyType currency) const;
};

} // namespace warren
