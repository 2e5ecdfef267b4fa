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

// Shows a video, after which the player gets the product; the location says where it was offered. There is neither a
// success nor a failure when he leaves before its end.
//
//     if (app.Ads().kingdomLevelSkipVideoProvider.HasAdReady())
//         ... co_await WatchAd(app, app.Ads().kingdomLevelSkipVideoProvider, productId, "UseHintModal")
Task<RequestResult<InventoryRewards>> WatchAd(App& app, MediatedAdProvider& provider, std::string productId,
                                              std::string location);

// Only that: whoever calls settles with the backend what it was worth. The next one is made ready.
Task<ShownAd> Show(MediatedAdProvider& provider, std::string requestedId, std::string location);

} // namespace AdDisplayHelper

} // namespace warren
