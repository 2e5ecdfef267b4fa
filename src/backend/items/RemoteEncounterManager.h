#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Encounter.h"

#include <string_view>

namespace warren {

class RemoteEncounterManager : public RemoteObjectManagerAsync {
public:
    // Fetches the current state of the encounter, after the price of an offer has changed or another player has bought
    // it.
    Task<RequestResult<Encounter>> RefreshLastEncounterItem(std::string_view offerId, Component* requester);
};

} // namespace warren
