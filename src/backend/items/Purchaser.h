#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Market.h"
#include "engine/OrderedMap.h"
#include "engine/Task.h"

#include <memory>
#include <optional>

namespace warren {

class RemotePurchaseManager;

// A way of paying.
class IPurchaser {
public:
    struct Payment {
        std::optional<RequestFailureInfo> failure;
        OrderedMap<JsonText> data; // proves it to the backend
    };

    virtual ~IPurchaser() = default;
    // What it adds to a new purchase.
    virtual Purchase PurchaseData() const = 0;
    virtual Task<std::optional<RequestFailureInfo>> InitializePurchaser(StoreProduct product) = 0;
    virtual Task<Payment> PayForPurchase(Purchase purchase, RemotePurchaseManager& manager) = 0;
    virtual void OnValidationComplete(const Purchase& purchase, const RequestResult<ValidateResponse>& result) = 0;
};

// With gems and gold, which the backend takes when it validates the purchase.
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
