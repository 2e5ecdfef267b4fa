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

    MediatedAdProvider interstitial;      // pays for further plays
    MediatedAdProvider kingdomLevelSkip;  // for skipping a level
    MediatedAdProvider notificationsGems; // for gems

    void LoadAds();
};

} // namespace warren
