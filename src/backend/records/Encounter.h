#pragma once

#include "backend/records/Item.h"
#include "backend/records/StoreProduct.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>

namespace warren {

struct EncounterOffer {
    std::string id;
    std::string itemClass;
    std::optional<StoreProduct> storeProduct;          // buys the item
    std::optional<StoreProduct> secondaryStoreProduct; // buys it, too, at a price of its own
    std::string subStoreProduct;                       // chosen with either, when they stand for several
    std::string skinName;
    Rarity rarity = Rarity::Common;
    int32_t remainingSupply = 0;
};

// The market stop between two levels, where a rabbit and a ring wait for a buyer.
struct Encounter {
    using Offer = EncounterOffer;

    std::optional<Offer> rabbitOffer;
    std::optional<Offer> ringOffer;
};

template<> Record<Encounter::Offer> Describe();
template<> Record<Encounter> Describe();

} // namespace warren
