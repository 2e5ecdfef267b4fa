#pragma once

#include "backend/items/RemoteInventoryManager.h"
#include "backend/records/LevelDrop.h"

#include <string>

namespace warren {

// With what players find in the levels of others. Each record of a player and a level gives it once.
class ZBPRemoteInventoryManager final : public RemoteInventoryManager {
public:
    Task<RequestResult<ClaimLevelDropGemResponse>> ClaimLevelDropGem(const std::string& userLevelDataId,
                                                                     Component* requester);

    // Refused with the status 400 when the level has nothing to give.
    Task<RequestResult<InventoryRewards>> GenerateAndClaimLevelDropReward(const std::string& userLevelDataId,
                                                                          Component* requester);
};

} // namespace warren
