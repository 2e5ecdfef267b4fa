#include "backend/Config.h"
#include "engine/Record.h"
#include "server/Router.h"
#include "server/calls/Calls.h"

namespace warren {

namespace {

// Sends the server's configuration, which may be newer than the client's.
Config GetRemoteConfig(Call&) {
    return Config::LoadConfig(Env::FromDefines());
}

} // namespace

void AddConfigCalls(Router& router) {
    router.Add("GET /cdn/{app}/remote_config.json", Access::Public, GetRemoteConfig, Keep::WhileUnchanged);
}

} // namespace warren
