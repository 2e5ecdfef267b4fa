#pragma once

#include "level/Price.h"
#include "server/Call.h"
#include "server/Players.h"

#include <cstdint>
#include <string>

// Where players sell to each other.
namespace warren::Market {

inline constexpr float FeeRate = 0.05f; // the market's part of a price
inline constexpr int32_t ExpirationDays = 7;

int32_t FeeOf(int64_t price);

// Takes it from what the player has; throws a refusal when that isn't enough, or for what isn't the game's own money.
void Pay(Player& player, const Price& price);

// Counts a tip or an offer of the caller. Throws a refusal when there are too many.
void CountDeal(const Call& call);

void TakeFromSale(const Call& call, const std::string& itemId);

// Whatever has been for sale too long goes back to its owners, who are told.
void EndOldListings(const Call& call);

// The buyer has paid: the item changes hands, and the seller gets his part once he claims it.
void Sell(const Call& call, const std::string& itemId, const std::string& buyerId);

} // namespace warren::Market
