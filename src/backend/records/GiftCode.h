#pragma once

#include "backend/records/Inventory.h"
#include "engine/RecordFwd.h"

#include <optional>
#include <string>
#include <vector>

namespace warren {

struct RedeemCodeRequest {
    std::string token; // as the player entered it
};

struct RedeemCodeResponse {
    std::string itemDescription; // describes the gift to the player
    std::optional<Inventory> inventory;
    std::vector<std::string> builderItemIds; // builder objects that the gift unlocks
};

template<> Record<RedeemCodeRequest> Describe();
template<> Record<RedeemCodeResponse> Describe();

} // namespace warren
