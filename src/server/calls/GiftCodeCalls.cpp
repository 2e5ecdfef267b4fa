#include "backend/records/GiftCode.h"
#include "core/StringExtensions.h"
#include "server/Market.h"
#include "server/Players.h"
#include "server/Products.h"
#include "server/RateLimits.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <utility>

namespace warren {

namespace {

RedeemCodeResponse RedeemCode(Call& call, const RedeemCodeRequest& request) {
    Market::CountDeal(call);
    const std::string code = Secrets::Hash(StringExtensions::Trim(request.token));
    Rows gift = call.data.Select("SELECT product, description, user FROM giftCodes WHERE code = ?", code);
    const bool isNew = gift.Next() && gift.Text(2).empty();
    if (!isNew)
        throw Refusal{400, "Errors/GIFT_CODE"};
    call.limits.gifts.Forgive(call.userId); // only failed tries count towards the rate limit
    const std::optional<StoreProduct> product = Products::Known(call.data, gift.Text(0));
    if (!product)
        throw Refusal{404, "Errors/SOLD_OUT", RequestError::Code::SoldOut};

    Player player = Players::LoadCaller(call);
    // Refuses an object that the player has already unlocked, so that a friend can still use the code.
    if (product->itemClass == ItemClass::BuilderItem)
        Products::CheckNotOwned(call, player, *product);
    Products::Grant(call, player, *product);
    Players::Save(call, player);
    call.data.Run("UPDATE giftCodes SET user = ? WHERE code = ?", call.userId, code);
    RedeemCodeResponse response{gift.Text(1), player.data.inventory, {}};
    if (std::string thing = Products::BuilderItemIn(call.data, gift.Text(0)); !thing.empty())
        response.builderItemIds.push_back(std::move(thing));
    return response;
}

} // namespace

void AddGiftCodeCalls(Router& router) {
    router.Add("POST /giftCodes/redeem", Access::Player, RedeemCode, Keep::ForRetries);
}

} // namespace warren
