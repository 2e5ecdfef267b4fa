#pragma once

#include "backend/ads/IAdProvider.h"
#include "engine/Event.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Several networks as one: the first in the order of priority that has an advertisement shows it. Without a network
// there never is one, and whoever asks goes on without.
class MediatedAdProvider {
public:
    // Ids of networks. It is asked each time, since a configuration may arrive late.
    using Priority = std::function<std::vector<std::string>()>;

    std::string displayedAdProviderId;      // whose advertisement is on the screen; empty for none
    Event<const ShownAd&> onShowAdComplete; // after each attempt to show one

    MediatedAdProvider(std::vector<std::unique_ptr<IAdProvider>> providers, Priority priority);

    bool HasAdReady() const { return ReadyAdProvider() != nullptr; }

    // Done when all networks have answered.
    Task<bool> LoadAds();

    // That of the requested network if it is ready, or else any.
    Task<ShownAd> LoadIfNeededAndShowAd(std::string requestedId);

private:
    Task<ShownAd> ShowAd(IAdProvider& provider);
    ShownAd CompleteShow(ShownAd shown) const;
    std::vector<std::string> GetAdProviderPriority() const;
    IAdProvider* Find(std::string_view id) const;
    IAdProvider* ReadyAdProvider() const;

    std::map<std::string, std::unique_ptr<IAdProvider>, std::less<>> _adProviderById;
    Priority _priority;
};

} // namespace warren
