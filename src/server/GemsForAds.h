#pragma once

#include "server/Players.h"

#include <cstdint>
#include <optional>

// A few gems a day for an advertisement. Nothing here can tell whether one was really seen, so there are no more.
namespace warren::GemsForAds {

inline constexpr int32_t PerDay = 2;

// None once he has had them today.
std::optional<StoreProduct> Offer(const Player& player);

// It is for the caller to save him.
void Give(Player& player);

} // namespace warren::GemsForAds
