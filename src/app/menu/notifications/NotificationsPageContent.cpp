#include "app/menu/notifications/NotificationsPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SignUpCell.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/items/PurchaseCoordinatorDelegate.h"
#include "app/menu/items/Shop.h"
#include "app/menu/notifications/DayText.h"
#include "app/menu/notifications/NotificationCell.h"
#include "app/modals/rewards/RewardModal.h"
#include "backend/items/RemoteItemManager.h"
#include "backend/kingdom/ZBPRemoteInventoryManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "backend/social/RemoteUserFollowManager.h"
#include "engine/text/Terms.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/ads/AdDisplayHelper.h"
#include "shell/ads/AdProviders.h"
#include "shell/links/DeepLinks.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ListCells.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"

#include <type_traits>

namespace warren {

namespace {

template<class... Kinds> bool IsAnyOf(const NotificationRow::Any& row) {
    return (std::holds_alternative<Kinds>(row) || ...);
}

std::string_view TemplateOf(const NotificationRow::Any& row) {
    if (IsAnyOf<NotificationRow::Nothing>(row))
        return "empty_notifications_row";
    if (IsAnyOf<NotificationRow::SignUp>(row))
        return "sign_up_row";
    return IsAnyOf<NotificationRow::Day>(row) ? "header_row" : "notification_row";
}

} // namespace

void NotificationsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    _loader->fetch = [this] { return FetchData(); };
    _loader->ShowIn(*_list, *this);
    _shop = &Shop::AddTo(*this);
    // He sees it among his own.
    _shop->Results().onPurchaseSuccess.AddForever(
        [this](const IStoreProduct&) { GetPulloutMenu()->LoadPageData(ZBPageData::ZBPProfilePageData()); });
    _shop->Results().onProductRefreshRequired.AddForever([this] { _loader->Begin(); });
}

void NotificationsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    _loader->Begin();
}

// The menu has been away, and more may have happened.
void NotificationsPageContent::OnEnable() {
    if (!_rows.empty())
        BehaviourExtensions::OnUpdate(*this, [this] { _loader->Begin(); });
}

Routine NotificationsPageContent::FetchData() {
    const auto answer = co_await AppOf(*this).Client<RemoteNotificationsManager>().GetNotificationsPageContent(this);
    if (answer.failure)
        _loader->Fail(*answer.failure);
    if (answer.success)
        TakeOver(answer.success->responseObject);
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

void NotificationsPageContent::TakeOver(const GetNotificationsPageContentResponse& response) {
    AppOf(*this).Client<RemoteNotificationsManager>().AcknowledgeNotificationPage();
    for (const auto& [id, user] : response.userById)
        _userById[id] = user;
    for (const auto& [id, count] : response.goldFoundCountByLevelId)
        _goldFoundByLevelId[id] = count;
    _rows =
        NotificationRow::Of(response, SignUpCell::ShouldDisplay(), AppOf(*this).Ads().notificationGems.HasAdReady());
}

int NotificationsPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_rows.size());
}

float NotificationsPageContent::GetCellViewSize(ScrollList& list, int dataIndex) {
    return list.HeightOf(TemplateOf(_rows[static_cast<size_t>(dataIndex)]));
}

CellView& NotificationsPageContent::GetCellView(ScrollList& list, int dataIndex) {
    const NotificationRow::Any& row = _rows[static_cast<size_t>(dataIndex)];
    const std::string_view templateName = TemplateOf(row);
    if (IsAnyOf<NotificationRow::Nothing>(row))
        return list.TakeCell<CellView>(templateName);
    if (IsAnyOf<NotificationRow::SignUp>(row))
        return list.TakeCell<SignUpCell>(templateName);
    if (const auto* day = std::get_if<NotificationRow::Day>(&row)) {
        auto& header = list.TakeCell<IconTextCell>(templateName);
        DayText::Show(day->date, *header.text);
        return header;
    }
    auto& cell = list.TakeCell<NotificationCell>(templateName);
    std::visit(
        [this, &cell](const auto& entry) {
            if constexpr (requires { Fill(cell, entry); })
                Fill(cell, entry);
        },
        row);
    return cell;
}

Routine NotificationsPageContent::Follow(std::string userId) {
    const ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto answer = co_await AppOf(*this).Client<RemoteUserFollowManager>().Follow(userId);
    if (answer.failure)
        Toast::DisplayFailure(*answer.failure);
    if (!answer.success)
        co_return;
    if (ZiduzezoUser* user = _userById.Find(userId))
        user->isFollowing = true;
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

// Its row goes; what was in it flies to the player's other treasures.
Routine NotificationsPageContent::Claim(InventoryItem item, Vector2 from) {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto answer = co_await AppOf(*this).Client<ZBPRemoteInventoryManager>().ClaimItem(item.id, this);
    busy.End();
    if (answer.failure)
        Toast::DisplayFailure(*answer.failure);
    if (!answer.success)
        co_return;
    if (const std::string& message = answer.success->responseObject.claimMessage; !message.empty())
        Toast::DisplaySuccessText(message);
    std::erase_if(_rows, [&](const NotificationRow::Any& row) {
        const auto* sold = std::get_if<SalesItem>(&row);
        const auto* tips = std::get_if<BuilderTipItem>(&row);
        return (sold && sold->id == item.id) || (tips && tips->id == item.id);
    });
    if (_rows.empty())
        _rows.emplace_back(NotificationRow::Nothing());
    ScrollListExtensions::ReloadDataWithDeselect(_list);
    if (const InventoryHeader* header = InventoryHeader::Find(GetScene()))
        header->DisplayChangeCount(item.itemClass, item.claimableUses, from);
}

// The row comes back tomorrow.
Routine NotificationsPageContent::WatchAd(StoreProduct gems, Vector2 from) {
    App& app = AppOf(*this);
    const auto watched = co_await AdDisplayHelper::WatchAd(app, app.Ads().notificationGems, gems.productId,
                                                           "NotificationsSubPageContent");
    if (watched.failure)
        Toast::DisplayFailure(*watched.failure);
    if (!watched.success)
        co_return;
    const std::vector<InventoryRewards::Reward>& rewards = watched.success->responseObject.rewards;
    const int32_t count = rewards.empty() || !rewards[0].inventoryItem ? 0 : rewards[0].inventoryItem->initialUses;
    std::string gained = MediaOf(*this).terms.Get("IAPTitle/gem");
    constexpr std::string_view Count = "{COUNT}";
    if (const size_t at = gained.find(Count); at != std::string::npos)
        gained.replace(at, Count.size(), std::to_string(count));
    Toast::DisplaySuccess("Store/ITEM_CLAIMED_FORMAT", {"0", gained});
    if (const InventoryHeader* header = InventoryHeader::Find(GetScene()))
        header->DisplayChangeCount(ItemClass::Gem, count, from);
    _loader->Begin();
}

void NotificationsPageContent::ClaimRewards(const LevelUpInfo& levelUp) {
    ModalDisplayer& modals = *GetPulloutMenu()->modalDisplayer;
    auto& modal = modals.Create<RewardModal>("RewardModal");
    modal.Configure(levelUp.rewards, [this] { _loader->Begin(); });
    modal.SetCloseButtonEnabled(true); // the present waits for him
    modals.DisplayModal(modal);
}

void NotificationsPageContent::ViewProfile(const std::string& userId, std::string_view subPage) {
    PulloutMenuExtensions::FetchAndDisplayProfile(
        *this, userId, [menu = GetPulloutMenu(), subPage](const GetProfileResponse& profile) {
            UserAppSession::AddButtonPressEvent(
                "USERNAME", {{"location", "notifications_page"}, {"usernameDisplay", profile.user.usernameDisplay}});
            if (auto* page = ComponentCast<TabbedPageContent>(*menu->Page().PageContent()); page && !subPage.empty())
                page->SelectSubPageData(subPage);
        });
}

Routine NotificationsPageContent::PlayLevel(Notification notification) {
    if (!co_await AppOf(*this).Links().PlaySharedLevel(notification.clientData.level.value_or(Level()).sharingToken,
                                                       "notifications"))
        co_return;
    const ZiduzezoUser* builder = _userById.Find(notification.targetUser);
    UserAppSession::AddButtonPressEvent(
        "NEW_LEVEL_NOTIFICATION_CELL",
        {{"ownerId", notification.targetUser}, {"usernameDisplay", builder ? builder->usernameDisplay : ""}});
}

// To buy it from whoever sells it.
Routine NotificationsPageContent::ViewItem(ItemInfo item) {
    ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto answer =
        co_await AppOf(*this).Client<RemoteItemManager>().GetUserMarketProduct(item.inventoryItemId, this);
    busy.End();
    if (answer.failure)
        Toast::DisplayFailure(*answer.failure);
    if (!answer.success)
        co_return;
    const UserMarketProduct& product = answer.success->responseObject;
    if (product.IsForSale() && !product.IsCurrentUserProduct())
        _shop->OnBuyPressed(product, nullptr);
    else
        Toast::DisplayError("Notifications/NO_LONGER_FOR_SALE");
}

} // namespace warren
