#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

namespace warren {

// An advertisement that a player is about to see, or has seen.
struct AdImpression {
    enum class Format : int32_t { Interstitial = 1, RewardedVideo = 2 };

    std::string id;
    std::string provider; // whose it is: first the backend's choice, then who really showed one
    Format format = Format::Interstitial;
};

struct CreateAdImpressionRequest {
    static constexpr auto KingdomLevelSkip = "zb2.levelPlay.kingdomLevelSkipReward";
    static constexpr auto NotificationGems = "zb2.gem.notificationGemsReward";

    std::string productId; // what the player gets for it
    AdImpression::Format format = AdImpression::Format::Interstitial;
    std::string provider = {}; // empty leaves the choice to the backend
};

template<> Record<AdImpression> Describe();
template<> Record<CreateAdImpressionRequest> Describe();

} // namespace warren
