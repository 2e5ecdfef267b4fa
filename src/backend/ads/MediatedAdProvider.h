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

// Combines several advertising networks. Shows an advertisement of the network with the highest priority that has one
// ready. If there are no networks, every call reports that no advertisement is available.
class MediatedAdProvider {
public:
    // The ids of the networks, most important first. Called each time, because the configuration may change while the
    // game runs.
    using Priority = std::function<std::vector<std::string>()>;

    std::string displayedAdProviderId;      // the network whose advertisement is on the screen; empty if there is none
    Event<const ShownAd&> onShowAdComplete; // raised after each attempt to show an advertisement

    MediatedAdProvider(std::vector<std::unique_ptr<IAdProvider>> providers, Priority priority);

    bool HasAdReady() const { return ReadyAdProvider() != nullptr; }

    // Completes when all networks have responded.
    Task<bool> LoadAds();

    // Shows an advertisement of the requested network. If that network has none ready, uses another network.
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
