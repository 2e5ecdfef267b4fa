#include "server/Raffles.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

namespace warren {

namespace {

GetActiveRaffleResponse GetActiveRaffle(Call& call) {
    return {Raffles::Active(call)};
}

} // namespace

void AddRaffleCalls(Router& router) {
    router.Add("GET /raffles/active", Access::Player, GetActiveRaffle);
}

} // namespace warren
