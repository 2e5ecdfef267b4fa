/*
 * Describes a raffle from the inside out: prizes and player entries have records of their own,
 * Raffle holds lists of both, and the response wraps the raffle in a single `result` field.
 */
#include "backend/records/Raffle.h"

#include "engine/Record.h"

namespace warren {

template<> Record<Raffle::Prize> Describe() {
    return {
        {"inventoryItem", &Raffle::Prize::inventoryItem},
    };
}

template<> Record<Raffle::UserEntry> Describe() {
    return {
        {"user", &Raffle::UserEntry::user},
        {"tickets", &Raffle::UserEntry::tickets},
    };
}

template<> Record<Raffle> Describe() {
    return {
        {"endAt", &Raffle::endAt},
        {"prizes", &Raffle::prizes},
        {"userEntries", &Raffle::userEntries},
    };
}

template<> Record<GetActiveRaffleResponse> Describe() {
    return {
        {"result", &GetActiveRaffleResponse::result},
    };
}

} // namespace warren
