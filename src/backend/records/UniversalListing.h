#pragma once

#include "backend/records/Item.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

// A price in gems or gold.
struct Web2Price : Price {
    std::string user; // id of the seller
    int32_t marketFee = 0;
};

// A price on a market outside the game.
struct Web3Price : Price {
    std::string solAddress;
    std::string listingAddress;
};

namespace ListingOrigin {

inline constexpr auto Web2 = "web2"; // the game's own market, with gems and gold
inline constexpr auto Web3 = "web3"; // a market outside the game

} // namespace ListingOrigin

// An item that a player has offered for sale.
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
