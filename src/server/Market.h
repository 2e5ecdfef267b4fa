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

// The same for what another player gets. Anybody can be many guests who claim wins and give all to a friend, so nobody
// gives more than he has had the time to earn, and nobody gets much from newcomers who count as one. Time alone makes
// nobody known here: an account that has won levels on seven days is, a guest never.
void PayAnother(const Call& call, Player& player, const std::string& other, const Price& price);

// He puts it up for sale. What he asks less than it is worth is a gift to whoever is quick, and counts as one until he
// asks more, or nobody has bought it.
void Offer(const Call& call, Player& player, const InventoryItem& item, const Price& price);

// Whoever offered thousands of things would hide what all others sell. So those who count as one have few offers, and
// whoever has most of them gives up his oldest for a neighbour. Throws a refusal when that is he who asks.
void MakeRoomForOffer(const Call& call);

// He has thought better of it.
void Withdraw(const Call& call, const InventoryItem& item);

// Whatever has been for sale too long goes back to its owners, who are told.
void EndOldListings(const Call& call);

// The buyer has paid: the item changes hands, and the seller gets his part once he claims it.
void Sell(const Call& call, const std::string& itemId, const std::string& buyerId);

} // namespace warren::Market
