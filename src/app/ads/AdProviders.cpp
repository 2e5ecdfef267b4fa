/*
 * Gives each of the three ad placements its own mediated provider, with a test provider as its
 * only network in development and no network otherwise.
 */
#include "app/ads/AdProviders.h"

#include "app/ads/TestAdProvider.h"
#include "backend/Env.h"

namespace warren {

namespace {

// Called once per placement, because the unique_ptrs in a list can't be shared between providers.
std::vector<std::unique_ptr<IAdProvider>> Networks(Canvas& canvas) {
    std::vector<std::unique_ptr<IAdProvider>> networks;
    if (Env::FromDefines() == Env::Type::Development)
        networks.push_back(std::make_unique<TestAdProvider>(canvas));
    return networks;
}

} // namespace

AdProviders::AdProviders(Canvas& canvas, const MediatedAdProvider::Priority& priority)
    : interstitial(Networks(canvas), priority), kingdomLevelSkip(Networks(canvas), priority),
      notificationsGems(Networks(canvas), priority) {}

void AdProviders::LoadAds() {
    for (MediatedAdProvider* provider : {&interstitial, &kingdomLevelSkip, &notificationsGems})
        (void)provider->LoadAds();
}

} // namespace warren
