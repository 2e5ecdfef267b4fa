#include "server/Encounters.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

#include <algorithm>

namespace warren {

namespace {

Encounter RefreshEncounterOffer(Call& call) {
    const Player player = Players::LoadCaller(call);
    const std::vector<std::string>& offered = player.memory.encounterProducts;
    if (std::ranges::find(offered, call.arguments[0]) == offered.end())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    return Encounters::Last(call, player);
}

} // namespace

void AddEncounterCalls(Router& router) {
    router.Add("GET /encounters/refreshEncounterOffer/{offer}", Access::Player, RefreshEncounterOffer);
}

} // namespace warren
