#pragma once

#include "backend/records/Progress.h"
#include "engine/Task.h"

namespace warren {

class Component;

// Reloads the kingdom if a progress response mentions a newer version than KingdomContext has, because administrators
// may publish levels while people play. Uses the RemoteReferenceDataManager beside `client`. Returns whether the
// kingdom was reloaded.
namespace KingdomUpdates {

Task<bool> CatchUp(const Component& client, const GetKingdomProgressResponse& progress);
Task<bool> CatchUp(const Component& client, const GetRealmProgressResponse& progress);

} // namespace KingdomUpdates

} // namespace warren
