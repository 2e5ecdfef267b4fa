#pragma once

#include "backend/records/Progress.h"
#include "engine/Task.h"

namespace warren {

class Component;

// The kingdom grows while people play. How far a player has come in it is told of the newest one: when an answer speaks
// of another kingdom than `KingdomContext` knows, it is asked for anew, through the client beside the one that heard
// it.
namespace KingdomUpdates {

Task<bool> CatchUp(const Component& client, const GetKingdomProgressResponse& progress);
Task<bool> CatchUp(const Component& client, const GetRealmProgressResponse& progress);

} // namespace KingdomUpdates

} // namespace warren
