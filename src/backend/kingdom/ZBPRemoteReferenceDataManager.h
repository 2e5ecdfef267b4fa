#pragma once

#include "backend/RemoteReferenceDataManager.h"

namespace warren {

// Also learns where the game's own levels stand.
class ZBPRemoteReferenceDataManager final : public RemoteReferenceDataManager {
protected:
    void OnReferenceDataSuccessResponse(const ZBPReferenceData& data) override;
};

} // namespace warren
