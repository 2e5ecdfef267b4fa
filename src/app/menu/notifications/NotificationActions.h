#pragma once

#include "backend/records/Notification.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class PulloutPageContent;
class Shop;
struct UserMarketProduct;

// What the player can do about a notification: fetch what it brings, answer it, or go where it leads. All of it ends
// with the page.
class NotificationActions final : public Component {
public:
    static NotificationActions& AddTo(PulloutPageContent& page);

    Event<const std::string&> onFollowed; // the id of the other player
    Event<const InventoryItem&> onClaimed;
    Event<> onChanged; // there may be other notifications now

    // It flies from that place on the canvas to where the player's treasures are counted.
    Routine Claim(InventoryItem item, Vector2 from);
    Routine WatchAd(StoreProduct gems, Vector2 from);
    Routine Follow(std::string userId);
    Routine ViewItem(ItemInfo item);
    Routine PlayLevel(Notification notification, std::string builder);
    void ViewProfile(const std::string& userId, std::string_view subPage = {});
    void ClaimRewards(const std::vector<InventoryRewards::Reward>& rewards);

private:
    Routine TellOfPurchase(UserMarketProduct product);

    Shop* _shop = nullptr;
};

} // namespace warren
