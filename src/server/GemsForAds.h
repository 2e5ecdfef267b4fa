#pragma once

#include "server/Players.h"

#include <cstdint>
#include <optional>

// A few gems a day for watching an ad. The number is small, because the server can't check that the player has watched
// it.
namespace warren::GemsForAds {

inline constexpr int32_t PerDay = 2;

// Empty if the player has already had today's gems.
std::optional<StoreProduct> Offer(const Player& player);

// Gives the player today's gems. The caller must save the player.
void Give(Player& player);

} // namespace warren::GemsForAds
