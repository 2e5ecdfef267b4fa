#pragma once

#include "backend/RemoteObjectManagerAsync.h"
#include "backend/records/Encounter.h"

#include <string_view>

namespace warren {

class RemoteEncounterManager : public RemoteObjectManagerAsync {
public:
    // The encounter as it stands now, after the price of an offer has changed or somebody was faster.
    Task<RequestResult<Encounter>> RefreshLastEncounterItem(std::string_view offerId, Component* requester);
};

} // namespace warren
