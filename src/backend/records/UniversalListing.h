#pragma once

#include "backend/records/Item.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

// In gems or gold, between players.
struct Web2Price : Price {
    std::string user; // id of the seller
    int32_t marketFee = 0;
};

// On a market outside of the game.
struct Web3Price : Price {
    std::string solAddress;
    std::string listingAddress;
};

namespace ListingOrigin {

inline constexpr auto Web2 = "web2"; // the game's own market, for gems or gold
inline constexpr auto Web3 = "web3"; // one outside of the game

} // namespace ListingOrigin

// An item that somebody has put up for sale.
struct UniversalListing {
    std::string id;
    std::string origin; // a ListingOrigin
    std::optional<bool> hasWeb3Price;
    std::optional<Web2Price> web2Price;
    std::optional<Web3Price> web3Price;
    std::optional<ItemInfo> itemInfo;
    std::string updatedAt; // ISO 8601
};

template<> Record<Web2Price> Describe();
template<> Record<Web3Price> Describe();
template<> Record<UniversalListing> Describe();

} // namespace warren
