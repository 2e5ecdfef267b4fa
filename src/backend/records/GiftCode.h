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
    std::string itemDescription; // what the player got, in words
    std::optional<Inventory> inventory;
    std::vector<std::string> builderItemIds; // unlocked with it
};

template<> Record<RedeemCodeRequest> Describe();
template<> Record<RedeemCodeResponse> Describe();

} // namespace warren
