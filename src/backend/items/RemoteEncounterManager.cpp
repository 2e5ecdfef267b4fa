/*
 * Refreshes an encounter with one GET request, escaping the offer id so that reserved characters
 * in it cannot change the path.
 */
#include "backend/items/RemoteEncounterManager.h"

namespace warren {

Task<RequestResult<Encounter>> RemoteEncounterManager::RefreshLastEncounterItem(std::string_view offerId,
                                                                                Component* requester) {
    return SendRequestAsync<Encounter>(GETRequest("/encounters/refreshEncounterOffer/" + Url::Escape(offerId)),
                                       requester);
}

} // namespace warren
