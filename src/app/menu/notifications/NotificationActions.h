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

// The actions for notifications: claim a reward, follow a player, or open what the notification is about. An action
// that is still running ends when the page is closed.
class NotificationActions final : public Component {
public:
    static NotificationActions& AddTo(PulloutPageContent& page);

    Event<const std::string&> onFollowed; // passes the id of the other player
    Event<const InventoryItem&> onClaimed;
    Event<> onChanged; // raised when the list of notifications must be loaded again

    // `from` is the position on the canvas from which the reward flies to the inventory header.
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
