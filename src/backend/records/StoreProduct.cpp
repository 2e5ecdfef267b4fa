#include "backend/records/StoreProduct.h"

#include "engine/Record.h"

namespace warren {

template<> Record<StoreProduct> Describe() {
    return {
        {"id", &StoreProduct::id},
        {"displayPrice", &StoreProduct::displayPrice},
        {"itemClass", &StoreProduct::itemClass, Field::Updatable},
        {"productId", &StoreProduct::productId, Field::Updatable},
        {"displayName", &StoreProduct::displayName, Field::Updatable},
        {"isConsumable", &StoreProduct::isConsumable, Field::Updatable},
        {"quantity", &StoreProduct::quantity, Field::Updatable},
        {"price", &StoreProduct::price, Field::Updatable},
        {"currencyType", &StoreProduct::currencyType, Field::Updatable},
        {"remainingSupply", &StoreProduct::remainingSupply},
        {"expiresAt", &StoreProduct::expiresAt},
    };
}

} // namespace warren
