/*
 * Pairs an amount with the currency that sets its unit.
 */
#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>

namespace warren {

enum class CurrencyType : int32_t {
    Free = 0,
    Gems = 2,
    Gold = 3,
    Interstitial = 4,
    RewardedVideo = 5,
    Ether = 6,
    Solana = 7
};

struct Price {
    int64_t amount = 0; // whole gems or gold; billionths of a Solana
    CurrencyType currencyType = CurrencyType::Free;

    friend bool operator==(const Price&, const Price&) = default;
    // Either condition is enough: 0 gems are free, and so is an amount of 5 in the currency Free.
    bool IsFree() const { return amount == 0 || currencyType == CurrencyType::Free; }
};

template<> Record<Price> Describe();

} // namespace warren
