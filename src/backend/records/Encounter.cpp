/*
 * Maps the market and its offers to their field names. No field is marked as required, which suits
 * a market that has only one of its two offers, or an offer without a second product.
 */
#include "backend/records/Encounter.h"

#include "engine/Record.h"

namespace warren {

template<> Record<Encounter::Offer> Describe() {
    return {
        {"id", &Encounter::Offer::id},
        {"itemClass", &Encounter::Offer::itemClass},
        {"storeProduct", &Encounter::Offer::storeProduct},
        {"secondaryStoreProduct", &Encounter::Offer::secondaryStoreProduct},
        {"subStoreProduct", &Encounter::Offer::subStoreProduct},
        {"skinName", &Encounter::Offer::skinName},
        {"rarity", &Encounter::Offer::rarity},
        {"remainingSupply", &Encounter::Offer::remainingSupply},
    };
}

template<> Record<Encounter> Describe() {
    return {
        {"rabbitOffer", &Encounter::rabbitOffer},
        {"ringOffer", &Encounter::ringOffer},
    };
}

} // namespace warren
