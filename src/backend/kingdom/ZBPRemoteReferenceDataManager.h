#pragma once

#include "backend/RemoteReferenceDataManager.h"

namespace warren {

// Also updates the kingdom in KingdomContext.
class ZBPRemoteReferenceDataManager final : public RemoteReferenceDataManager {
protected:
    void OnReferenceDataSuccessResponse(const ZBPReferenceData& data) override;
};

} // namespace warren
