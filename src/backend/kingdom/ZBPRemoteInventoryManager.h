#pragma once

#include "backend/items/RemoteInventoryManager.h"
#include "backend/records/LevelDrop.h"

#include <string>

namespace warren {

// Claims the gems and rewards that a player finds in other players' levels. The player gets the reward of each level
// only once.
class ZBPRemoteInventoryManager final : public RemoteInventoryManager {
public:
    Task<RequestResult<ClaimLevelDropGemResponse>> ClaimLevelDropGem(const std::string& userLevelDataId,
                                                                     Component* requester);

    // Fails with status 400 if the level contains no reward.
    Task<RequestResult<InventoryRewards>> GenerateAndClaimLevelDropReward(const std::string& userLevelDataId,
                                                                          Component* requester);
};

} // namespace warren
