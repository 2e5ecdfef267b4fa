#pragma once

#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

// One offer of the store or of an encounter.
struct StoreProduct {
    std::string id;
    std::string displayPrice; // for currencies that are not shown as a number
    std::string itemClass;
    std::string productId; // a dotted name
    std::string displayName;
    std::optional<bool> isConsumable; // can be bought again and again
    std::optional<int32_t> quantity;  // units of the item class that one purchase gives
    int32_t price = 0;
    CurrencyType currencyType = CurrencyType::Free;
    std::optional<int32_t> remainingSupply;
    std::string expiresAt; // ISO 8601
};

template<> Record<StoreProduct> Describe();

} // namespace warren
