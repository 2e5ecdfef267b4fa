#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/AdImpression.h"
#include "backend/records/Inventory.h"

namespace warren {

// Reports watched advertisements to the backend, which rewards the player.
class RemoteAdImpressionManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<AdImpression>> CreateAdImpression(const CreateAdImpressionRequest& request,
                                                         Component* requester);

    // Fetches the reward for a watched advertisement, even if the screen that offered it is gone. `UserData::Current()`
    // has the new inventory before the task completes.
    Task<RequestResult<InventoryRewards>> CompleteAdImpression(const AdImpression& impression);
};

} // namespace warren
