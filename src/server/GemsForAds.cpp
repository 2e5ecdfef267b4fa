#include "server/GemsForAds.h"

#include "backend/records/AdImpression.h"
#include "core/DateTimeExtensions.h"

#include <string>

namespace warren::GemsForAds {

namespace {

std::string Today() {
    constexpr size_t LengthOfDate = 10;
    return DateTimeHelper::NowISO8601String().substr(0, LengthOfDate);
}

} // namespace

std::optional<StoreProduct> Offer(const Player& player) {
    if (player.memory.gemsForAdDay == Today())
        return {};
    StoreProduct gems;
    gems.id = gems.productId = CreateAdImpressionRequest::NotificationGems;
    gems.itemClass = ItemClass::Gem;
    gems.quantity = PerDay;
    gems.currencyType = CurrencyType::RewardedVideo;
    return gems;
}

void Give(Player& player) {
    if (player.memory.gemsForAdDay == Today())
        return;
    player.memory.gemsForAdDay = Today();
    Players::Give(player, ItemClass::Gem, PerDay);
}

} // namespace warren::GemsForAds
