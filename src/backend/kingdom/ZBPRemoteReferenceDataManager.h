#pragma once

#include "backend/RemoteReferenceDataManager.h"

namespace warren {

// Stores the structure of the kingdom in KingdomContext, in addition to what the base class does.
class ZBPRemoteReferenceDataManager final : public RemoteReferenceDataManager {
protected:
    void OnReferenceDataSuccessResponse(const ZBPReferenceData& data) override;
};

} // namespace warren
