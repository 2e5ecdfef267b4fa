#pragma once

#include "backend/ads/MediatedAdProvider.h"

#include <string>
#include <vector>

namespace warren {

class Canvas;

// Where players can meet advertisements. The game has no network for them: only developers see something, which says
// that it is a test.
struct AdProviders {
    AdProviders(Canvas& canvas, const MediatedAdProvider::Priority& priority);

    MediatedAdProvider interstitialProvider;          // pays for further plays
    MediatedAdProvider kingdomLevelSkipVideoProvider; // pays for skipping a level
    MediatedAdProvider notificationGemsVideoProvider; // pays with a few gems

    void LoadAds();
};

} // namespace warren
