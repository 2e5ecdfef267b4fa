/*
 * Holds a raffle's data: when it ends, what can be won, and which players take part with how many
 * tickets. The response keeps the raffle in an optional, so test `result` before reading it.
 */
#pragma once

#include "backend/records/Inventory.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

struct Raffle {
    struct Prize {
        InventoryItem inventoryItem;
    };

    struct UserEntry {
        std::string user; // id of the player
        int32_t tickets = 0;
    };

    std::string endAt; // ISO 8601
    std::vector<Prize> prizes;
    std::vector<UserEntry> userEntries;
};

struct GetActiveRaffleResponse {
    std::optional<Raffle> result; // empty if there is no raffle
};

template<> Record<Raffle::Prize> Describe();
template<> Record<Raffle::UserEntry> Describe();
template<> Record<Raffle> Describe();
template<> Record<GetActiveRaffleResponse> Describe();

} // namespace warren
