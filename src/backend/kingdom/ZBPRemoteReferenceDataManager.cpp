/*
 * Copies the kingdom index and the realm, pack and level indexes from a successful response into
 * the shared KingdomContext, once the base class has handled the same data.
 */
#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"

#include "backend/kingdom/KingdomContext.h"

namespace warren {

void ZBPRemoteReferenceDataManager::OnReferenceDataSuccessResponse(const ZBPReferenceData& data) {
    RemoteReferenceDataManager::OnReferenceDataSuccessResponse(data);
    KingdomContext& context = KingdomContext::Instance();
    context.kingdomIndex = data.kingdomIndex;
    context.realmIndexById = data.realmIndexById;
    context.levelPackIndexById = data.levelPackIndexById;
    context.levelIndexById = data.levelIndexById;
}

} // namespace warren
