/*
 * Implements a payment method that has no payment step of its own: it remembers the product, names
 * its currency in the purchase data and returns an empty payment. InitializePurchaser has to run
 * before PurchaseData, which reads the stored product.
 */
#include "backend/items/Purchaser.h"

#include <string_view>
#include <utility>

namespace warren {

namespace {

std::string_view NameOf(CurrencyType currency) {
    switch (currency) {
    case CurrencyType::Free:
        return "Free";
    case CurrencyType::Gems:
        return "Gems";
    case CurrencyType::Gold:
        return "Gold";
    case CurrencyType::Interstitial:
        return "Interstitial";
    case CurrencyType::RewardedVideo:
        return "RewardedVideo";
    case CurrencyType::Ether:
        return "Ether";
    case CurrencyType::Solana:
        return "Solana";
    }
    return "";
}

} // namespace

Purchase PellmontPurchaser::PurchaseData() const {
    Purchase purchase;
    // For CurrencyType::Gems, this gives the fixed prefix followed by "Gems".
    purchase.paymentMethod = "Pellmont - " + std::string(NameOf(_storeProduct.currencyType));
    return purchase;
}

Task<std::optional<RequestFailureInfo>> PellmontPurchaser::InitializePurchaser(StoreProduct product) {
    _storeProduct = std::move(product);
    co_return std::nullopt;
}

Task<IPurchaser::Payment> PellmontPurchaser::PayForPurchase(Purchase, RemotePurchaseManager&) {
    co_return Payment();
}

// Ignores the currency, which the purchaser gets later with the product. A subclass can choose by
// it.
std::shared_ptr<IPurchaser> PurchaserFactory::PurchaserForCurrencyType(CurrencyType) const {
    return std::make_shared<PellmontPurchaser>();
}

} // namespace warren
