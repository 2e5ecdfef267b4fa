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
    std::optional<StoreProduct> storeProduct;          // sells the item
    std::optional<StoreProduct> secondaryStoreProduct; // sells the same item for another price
    std::string subStoreProduct; // id of the item's product; set if `secondaryStoreProduct` sells any item of its class
    std::string skinName;
    Rarity rarity = Rarity::Common;
    int32_t remainingSupply = 0;
};

// The market between two levels, which offers a rabbit and a ring.
struct Encounter {
    using Offer = EncounterOffer;

    std::optional<Offer> rabbitOffer;
    std::optional<Offer> ringOffer;
};

template<> Record<Encounter::Offer> Describe();
template<> Record<Encounter> Describe();

} // namespace warren
