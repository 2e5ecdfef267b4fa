#include "backend/records/AdImpression.h"
#include "backend/records/InventoryCalls.h"
#include "server/GemsForAds.h"
#include "server/Plays.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <string_view>

namespace warren {

namespace {

// Whether the product can be had for an advertisement. The server can't check that the advertisement was watched, so
// only small rewards are allowed.
bool IsOffered(const Call& call, std::string_view productId) {
    if (productId == CreateAdImpressionRequest::NotificationGems)
        return GemsForAds::Offer(Players::LoadCaller(call)).has_value();
    return productId == RedeemRequest::LevelPlays || productId == CreateAdImpressionRequest::KingdomLevelSkip;
}

AdImpression CreateAdImpression(Call& call, const CreateAdImpressionRequest& request) {
    if (!IsOffered(call, request.productId))
        throw Refusal{404, "Errors/ALREADY_PURCHASED", RequestError::Code::SoldOut};
    // Reuses an impression that the player hasn't completed, and deletes the completed ones.
    call.data.Run("DELETE FROM adImpressions WHERE user = ? AND isComplete", call.userId);
    Rows begun =
        call.data.Select("SELECT id FROM adImpressions WHERE user = ? AND product = ?", call.userId, request.productId);
    if (begun.Next())
        return {.id = begun.Text(0), .provider = request.provider, .format = request.format};
    AdImpression impression{.id = Secrets::NewId(), .provider = request.provider, .format = request.format};
    call.data.Run("INSERT INTO adImpressions (id, user, product) VALUES (?, ?, ?)", impression.id, call.userId,
                  request.productId);
    return impression;
}

InventoryRewards CompleteAdImpression(Call& call, const AdImpression&) {
    const std::string& id = call.arguments[0];
    Rows row =
        call.data.Select("SELECT product, isComplete FROM adImpressions WHERE id = ? AND user = ?", id, call.userId);
    if (!row.Next())
        throw Refusal{404, "Errors/BAD_REQUEST"};
    const std::string product = row.Text(0);
    const bool isFirst = row.Integer(1) == 0; // false if another device has completed the same impression
    if (!isFirst && product == CreateAdImpressionRequest::NotificationGems)
        throw Refusal{404, "Errors/ALREADY_PURCHASED", RequestError::Code::SoldOut};
    Player player = Players::LoadCaller(call);
    if (isFirst) {
        if (product == RedeemRequest::LevelPlays)
            Plays::Refill(player);
        else if (product == CreateAdImpressionRequest::NotificationGems)
            GemsForAds::Give(player);
        Players::Save(call, player);
    }
    call.data.Run("UPDATE adImpressions SET isComplete = 1 WHERE id = ?", id);
    InventoryRewards rewards{player.data.inventory, {}};
    if (product == CreateAdImpressionRequest::NotificationGems) {
        InventoryItem& gems = rewards.rewards.emplace_back().inventoryItem.emplace();
        gems.itemClass = ItemClass::Gem;
        gems.initialUses = GemsForAds::PerDay;
    }
    return rewards;
}

} // namespace

void AddAdCalls(Router& router) {
    router.Add("POST /adImpressions", Access::Player, CreateAdImpression);
    router.Add("PUT /adImpressions/v2/{impression}/complete", Access::Player, CompleteAdImpression, Keep::ForRetries);
}

} // namespace warren
