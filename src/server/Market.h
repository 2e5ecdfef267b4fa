#pragma once

#include "level/Price.h"
#include "server/Call.h"
#include "server/Players.h"

#include <cstdint>
#include <string>

// Sales between players.
namespace warren::Market {

inline constexpr float FeeRate = 0.05f; // the market's share of the price
inline constexpr int32_t ExpirationDays = 7;

int32_t FeeOf(int64_t price);

// Takes the price from the player's gold or gems. Throws a refusal if there isn't enough, or if the price is in real
// money.
void Pay(Player& player, const Price& price);

// Counts a tip, an offer or a gift code of the caller for the rate limit. Throws a refusal if there were too many.
void CountDeal(const Call& call);

void TakeFromSale(const Call& call, const std::string& itemId);

// Ends offers that have expired: returns the items to their owners, and notifies them.
void EndOldListings(const Call& call);

// Call this when the buyer has paid. The buyer gets the item, and the seller can claim the price, less the market's
// share.
void Sell(const Call& call, const std::string& itemId, const std::string& buyerId);

} // namespace warren::Market
