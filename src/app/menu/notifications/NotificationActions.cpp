/*
 * Carries out what the player starts from a notification: claiming, following, watching a video,
 * buying, or opening a profile or level. The actions that wait for a response are coroutines.
 * Those that ask for a result with a failure and a success show the failure as a toast and go on
 * only on success. Rows are not touched here: onFollowed, onClaimed and onChanged are raised, and
 * the page that subscribed to them updates its list. The component must be made with AddTo(),
 * which also sets the shop that ViewItem() and TellOfPurchase() use.
 */
#include "app/menu/notifications/NotificationActions.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/ads/AdDisplayHelper.h"
#include "shell/ads/AdProviders.h"
#include "shell/links/DeepLinks.h"
#include "shell/menu/ZBPageData.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

#include <algorithm>

namespace warren {

namespace {

// Reads the inventory held for the current user, so the count is only as fresh as the last fetch.
// Every class other than Gem gives the gold count.
int32_t CountOf(std::string_view itemClass) {
    const Inventory& inventory = UserData::Current().inventory;
    return itemClass == ItemClass::Gem ? inventory.gem : inventory.gold;
}

} // namespace

NotificationActions& NotificationActions::AddTo(PulloutPageContent& page) {
    auto& actions = page.Owner().AddComponent<NotificationActions>();
    actions._shop = &Shop::AddTo(page);
    // After a purchase, opens the profile, which shows the new item.
    actions._shop->Results().onPurchaseSuccess.AddForever(
        [&page](const IStoreProduct&) { page.GetPulloutMenu()->LoadPageData(ZBPageData::ZBPProfilePageData()); });
    // Passed on as onChanged, so that the page loads its rows again when the shop finds a product
    // out of date.
    actions._shop->Results().onProductRefreshRequired.AddForever([&actions] { actions.onChanged.Raise(); });
    return actions;
}

Routine NotificationActions::Follow(std::string userId) {
    // The guard is a local of the coroutine, so it is held during the wait and released on each
    // way out.
    const ActivityView::Guard busy = ActivityView::Display(PulloutPageNav::FindPulloutMenu(*this)->Owner());
    const auto response = co_await AppOf(*this).Client<RemoteUserFollowManager>().Follow(userId);
    // The toast doesn't end the routine. The check for success below does.
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (!response.success)
        co_return;
    onFollowed.Raise(userId);
}

// Claims the item. What the player gains flies to the inventory header.
Routine NotificationActions::Claim(InventoryItem item, Vector2 from) {
    // Not const, unlike in Follow(), because End() releases it before the toasts and the flying
    // reward are shown.
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    // Fetches the counts first, because old ones would give a wrong gain.
    co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().GetInventory(this);
    // Must be read after the fetch and before the claim, since the gain is the difference between
    // this count and the one after the claim.
    const int32_t before = CountOf(item.itemClass);
    const auto response = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().ClaimItem(item.id, this);
    busy.End();
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (!response.success)
        co_return;
    if (const std::string& message = response.success->responseObject.claimMessage; !message.empty())
        Toast::DisplaySuccessText(message);
    // The page removes the row in response. `item` and `from` are the routine's own copies, so
    // they stay valid afterwards.
    onClaimed.Raise(item);
    // Takes the smaller of what was offered and what was added. With 50 claimable uses and a count
    // that goes from 100 to 130, it shows 30. If the count goes to 170, it shows 50.
    const int32_t gained = std::min(item.claimableUses, CountOf(item.itemClass) - before);
    if (const InventoryHeader* header = InventoryHeader::Find(GetScene()))
        header->DisplayChangeCount(item.itemClass, gained, from);
}

// Shows a video for gems. The offer returns on the next day.
Routine NotificationActions::WatchAd(StoreProduct gems, Vector2 from) {
    App& app = AppOf(*this);
    const auto watched = co_await AdDisplayHelper::WatchAd(app, app.Ads().notificationGemsVideoProvider, gems.productId,
                                                           "NotificationsSubPageContent");
    if (watched.failure)
        Toast::DisplayFailure(*watched.failure);
    if (!watched.success)
        co_return;
    const std::vector<InventoryRewards::Reward>& rewards = watched.success->responseObject.rewards;
    // Only the first reward is counted. With no rewards, or a first one without an item, the count
    // is 0.
    const int32_t count = rewards.empty() || !rewards[0].inventoryItem ? 0 : rewards[0].inventoryItem->initialUses;
    std::string gained = MediaOf(*this).terms.Get("IAPTitle/gem");
    constexpr std::string_view Count = "{COUNT}";
    // Replaces the first placeholder only. For a count of 5, "{COUNT} gems" becomes "5 gems", and
    // a text without the placeholder stays as it is.
    if (const size_t at = gained.find(Count); at != std::string::npos)
        gained.replace(at, Count.size(), std::to_string(count));
    Toast::DisplaySuccess("Store/ITEM_CLAIMED_FORMAT", {"0", gained});
    if (const InventoryHeader* header = InventoryHeader::Find(GetScene()))
        header->DisplayChangeCount(ItemClass::Gem, count, from);
    // Loads the page again, so that the row for the video is decided anew from the next response.
    onChanged.Raise();
}

void NotificationActions::ClaimRewards(const std::vector<InventoryRewards::Reward>& rewards) {
    ModalDisplayer& modals = *PulloutPageNav::FindPulloutMenu(*this)->modalDisplayer;
    auto& modal = modals.Create<RewardModal>("RewardModal");
    // The modal reports back through this callback, which makes the page fetch its rows again
    // instead of removing one itself.
    modal.Configure(rewards, [this] { onChanged.Raise(); });
    modal.SetCloseButtonEnabled(true); // the player can open the present later
    modals.DisplayModal(modal);
}

// `subPage` is kept as a view until the profile arrives, so its text must outlive the request, as
// a constant does.
void NotificationActions::ViewProfile(const std::string& userId, std::string_view subPage) {
    PulloutMenuExtensions::FetchAndDisplayProfile(
        *this, userId, [menu = PulloutPageNav::FindPulloutMenu(*this), subPage](const GetProfileResponse& profile) {
            UserAppSession::AddButtonPressEvent(
                "USERNAME", {{"location", "notifications_page"}, {"usernameDisplay", profile.user.usernameDisplay}});
            // An empty `subPage` leaves the profile on the tab it opens with. The cast gives null
            // if the content has no tabs, and then nothing is selected.
            if (auto* page = ComponentCast<TabbedPageContent>(*menu->Page().PageContent()); page && !subPage.empty())
                page->SelectSubPageData(subPage);
        });
}

// The button event is recorded only if the level was opened. A notification without a level passes
// the token of a default Level.
Routine NotificationActions::PlayLevel(Notification notification, std::string builder) {
    if (!co_await AppOf(*this).Links().PlaySharedLevel(notification.clientData.level.value_or(Level()).sharingToken,
                                                       "notifications"))
        co_return;
    UserAppSession::AddButtonPressEvent("NEW_LEVEL_NOTIFICATION_CELL",
                                        {{"ownerId", notification.targetUser}, {"usernameDisplay", builder}});
}

// Shows a purchase whose response got lost: the player owns the item, but was never told.
Routine NotificationActions::TellOfPurchase(UserMarketProduct product) {
    // Brings the inventory up to date before the purchase is announced. The announcement goes
    // through the same results object that AddTo() subscribed to.
    co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().GetInventory(this);
    _shop->Results().PurchaseComplete(nullptr, product, {}, PurchaseUserItemResponse());
}

// Offers to buy the item, if it is still for sale.
Routine NotificationActions::ViewItem(ItemInfo item) {
    ActivityView::Guard busy = ActivityView::Display(PulloutPageNav::FindPulloutMenu(*this)->Owner());
    const auto response =
        co_await AppOf(*this).Client<RemoteItemManager>().GetUserMarketProduct(item.inventoryItemId, this);
    busy.End();
    if (response.failure)
        Toast::DisplayFailure(*response.failure);
    if (!response.success)
        co_return;
    const UserMarketProduct& product = response.success->responseObject;
    // If the product already belongs to the player, there is nothing to buy, and the earlier
    // purchase is announced instead.
    if (product.IsCurrentUserProduct())
        co_return co_await TellOfPurchase(product);
    if (product.IsForSale())
        _shop->OnBuyPressed(product, nullptr);
    else
        Toast::DisplayError("Notifications/NO_LONGER_FOR_SALE");
}

} // namespace warren
