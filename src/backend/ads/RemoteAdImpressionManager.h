#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/AdImpression.h"
#include "backend/records/Inventory.h"

namespace warren {

// The backend gives players something for watching advertisements.
class RemoteAdImpressionManager : public RemoteObjectManagerAsync {
public:
    Task<RequestResult<AdImpression>> CreateAdImpression(const CreateAdImpressionRequest& request,
                                                         Component* requester);

    // Whoever has watched one gets his reward, even if the screen that offered it is gone. `UserData::Current()` has
    // the new inventory by then.
    Task<RequestResult<InventoryRewards>> CompleteAdImpression(const AdImpression& impression);
};

} // namespace warren
