#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

namespace warren {

// An advertisement that is offered to a player, or that the player has watched.
struct AdImpression {
    enum class Format : int32_t { Interstitial = 1, RewardedVideo = 2 };

    std::string id;
    std::string provider; // the network: first the backend's choice, then the one that has shown the advertisement
    Format format = Format::Interstitial;
};

struct CreateAdImpressionRequest {
    static constexpr auto KingdomLevelSkip = "zb2.levelPlay.kingdomLevelSkipReward";
    static constexpr auto NotificationGems = "zb2.gem.notificationGemsReward";

    std::string productId; // the product that the player gets for watching
    AdImpression::Format format = AdImpression::Format::Interstitial;
    std::string provider = {}; // if empty, the backend chooses the network
};

template<> Record<AdImpression> Describe();
template<> Record<CreateAdImpressionRequest> Describe();

} // namespace warren
