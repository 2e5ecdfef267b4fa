/*
 * Lists the members of the two price types and of the listing under their names, in one Describe()
 * specialisation each. Both prices take over the members of Price before adding their own, and the
 * listing holds them as optional members, so either can be absent.
 */
#include "backend/records/UniversalListing.h"

#include "engine/Record.h"

namespace warren {

template<> Record<Web2Price> Describe() {
    return {
        RecordOf<Price>(),
        {"user", &Web2Price::user},
        {"marketFee", &Web2Price::marketFee},
    };
}

template<> Record<Web3Price> Describe() {
    return {
        RecordOf<Price>(),
        {"solAddress", &Web3Price::solAddress},
        {"listingAddress", &Web3Price::listingAddress},
    };
}

template<> Record<UniversalListing> Describe() {
    return {
        {"id", &UniversalListing::id},
        {"origin", &UniversalListing::origin},
        {"hasWeb3Price", &UniversalListing::hasWeb3Price},
        {"web2Price", &UniversalListing::web2Price},
        {"web3Price", &UniversalListing::web3Price},
        {"itemInfo", &UniversalListing::itemInfo},
        {"updatedAt", &UniversalListing::updatedAt},
    };
}

} // namespace warren
