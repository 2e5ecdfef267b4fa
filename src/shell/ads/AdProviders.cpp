/*
 * Sets up one mediated provider for each place that offers advertisements, all with the same
 * priority, and starts loading for all of them at once without waiting for the results.
 */
#include "shell/ads/AdProviders.h"

#include "backend/Env.h"
#include "shell/ads/TestAdProvider.h"

namespace warren {

namespace {

// Called once per place, because the networks are held by unique pointers and each
// MediatedAdProvider needs its own. Outside development the list is empty.
std::vector<std::unique_ptr<IAdProvider>> Networks(Canvas& canvas) {
    std::vector<std::unique_ptr<IAdProvider>> networks;
    if (Env::FromDefines() == Env::Type::Development)
        networks.push_back(std::make_unique<TestAdProvider>(canvas));
    return networks;
}

} // namespace

AdProviders::AdProviders(Canvas& canvas, const MediatedAdProvider::Priority& priority)
    : interstitialProvider(Networks(canvas), priority), kingdomLevelSkipVideoProvider(Networks(canvas), priority),
      notificationGemsVideoProvider(Networks(canvas), priority) {}

void AdProviders::LoadAds() {
    for (MediatedAdProvider* provider :
         {&interstitialProvider, &kingdomLevelSkipVideoProvider, &notificationGemsVideoProvider})
        (void)provider->LoadAds();
}

} // namespace warren
