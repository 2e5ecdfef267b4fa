#pragma once

#include "backend/RequestResult.h"
#include "backend/ads/IAdProvider.h"
#include "backend/records/Inventory.h"
#include "engine/Task.h"

#include <string>

namespace warren {

class App;
class MediatedAdProvider;

namespace AdDisplayHelper {

// Shows a video advertisement, and then gives the product to the player. `location` names the place where it was
// offered. If the player leaves before the end, the result has neither a success nor a failure.
//
//     if (app.Ads().kingdomLevelSkipVideoProvider.HasAdReady())
//         ... co_await WatchAd(app, app.Ads().kingdomLevelSkipVideoProvider, productId, "UseHintModal")
Task<RequestResult<InventoryRewards>> WatchAd(App& app, MediatedAdProvider& provider, std::string productId,
                                              std::string location);

// Shows an advertisement, but doesn't give the reward: the caller must tell the backend about it. Also loads the next
// advertisement.
Task<ShownAd> Show(MediatedAdProvider& provider, std::string requestedId, std::string location);

} // namespace AdDisplayHelper

} // namespace warren
