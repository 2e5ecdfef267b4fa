#pragma once

#include "backend/ads/MediatedAdProvider.h"

#include <string>
#include <vector>

namespace warren {

class Canvas;

// The places in the game where players can watch advertisements. The game contains no advertising network: development
// builds show a placeholder, all others nothing.
struct AdProviders {
    AdProviders(Canvas& canvas, const MediatedAdProvider::Priority& priority);

    MediatedAdProvider interstitialProvider;          // lets players continue who have no plays left
    MediatedAdProvider kingdomLevelSkipVideoProvider; // allows the player to skip a level
    MediatedAdProvider notificationGemsVideoProvider; // gives the player a few gems

    void LoadAds();
};

} // namespace warren
