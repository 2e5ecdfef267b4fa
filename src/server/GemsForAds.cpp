#include "server/GemsForAds.h"

#include "backend/records/AdImpression.h"

namespace warren::GemsForAds {

std::optional<StoreProduct> Offer(const Player& player) {
    if (player.memory.gemsForAdDay == Players::Today())
        return {};
    StoreProduct gems;
    gems.id = gems.productId = CreateAdImpressionRequest::NotificationGems;
    gems.itemClass = ItemClass::Gem;
    gems.quantity = PerDay;
    gems.currencyType = CurrencyType::RewardedVideo;
    return gems;
}

void Give(Player& player) {
    const std::string today = Players::Today();
    if (player.memory.gemsForAdDay == today)
        return;
    player.memory.gemsForAdDay = today;
    Players::Give(player, ItemClass::Gem, PerDay);
}

} // namespace warren::GemsForAds
