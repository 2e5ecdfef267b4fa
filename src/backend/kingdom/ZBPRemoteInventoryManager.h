#pragma once

#include "backend/items/RemoteInventoryManager.h"
#include "backend/records/LevelDrop.h"

#include <string>

namespace warren {

// Adds the rewards that players find in other players' levels. Each record of a player and a level gives its reward
// once.
class ZBPRemoteInventoryManager final : public RemoteInventoryManager {
public:
    Task<RequestResult<ClaimLevelDropGemResponse>> ClaimLevelDropGem(const std::string& userLevelDataId,
                                                                     Component* requester);

    // Fails with status 400 if the level contains no reward.
    Task<RequestResult<InventoryRewards>> GenerateAndClaimLevelDropReward(const std::string& userLevelDataId,
                                                                          Component* requester);
};

} // namespace warren
