/*
 * Shows the notifications page as a scrolling list and keeps the data behind it. PageLoader calls
 * FetchData(), TakeOver() turns the response into _rows, and the list then asks for the count,
 * height and cell of each index. GetCellView() hands most rows to the Fill() overload for their
 * type, which sets the texts and connects the buttons to NotificationActions. The events of those
 * actions come back here and either change the stored data and redraw the list, or start a new
 * fetch.
 */
#include "app/menu/notifications/NotificationsPageContent.h"

#include "app/items/InventoryHeader.h"
#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/SignUpCell.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/notifications/DayText.h"
#include "app/menu/notifications/NotificationActions.h"
#include "app/menu/notifications/NotificationCell.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "app/modals/raffle/RabbitRaffleModal.h"
#include "backend/AppConfig.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "shell/App.h"
#include "shell/ads/AdProviders.h"
#include "shell/menu/PageLoader.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/ListCells.h"
#include "ui/SpriteAtlasHelper.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

namespace {

// Both the height and the cell of a row are taken from this name, so the two can't disagree. Types
// not named here share "notification_row".
std::string_view TemplateOf(const NotificationRow::Any& row) {
    if (std::holds_alternative<NotificationRow::Nothing>(row))
        return "empty_notifications_row";
    if (std::holds_alternative<NotificationRow::SignUp>(row))
        return "sign_up_row";
    return std::holds_alternative<NotificationRow::Day>(row) ? "header_row" : "notification_row";
}

} // namespace

void NotificationsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    Child<Element>(*this, "inventory").Owner().AddComponent<InventoryHeader>();
    _list = &Child<ScrollList>(*this, "list");
    _loader = &Owner().AddComponent<PageLoader>();
    // The fetch function must be set before Begin() is called, which happens in OnStart().
    _loader->fetch = [this] { return FetchData(); };
    _loader->ShowIn(*_list, *this);
    _actions = &NotificationActions::AddTo(*this);
    _actions->onFollowed.AddForever([this](const std::string& userId) { MarkFollowed(userId); });
    _actions->onClaimed.AddForever([this](const InventoryItem& item) { OnItemClaimed(item); });
    // Unlike the two handlers above, which change the data at hand, this one asks the backend
    // again.
    _actions->onChanged.AddForever([this] { _loader->Begin(); });
}

void NotificationsPageContent::OnStart() {
    PulloutPageContent::OnStart();
    _loader->Begin();
}

Routine NotificationsPageContent::FetchData() {
    const auto answer = co_await AppOf(*this).Client<RemoteNotificationsManager>().GetNotificationsPageContent(this);
    // After a failure the old rows stay in place, and the list is still redrawn from them below.
    if (answer.failure)
        _loader->Fail(*answer.failure);
    if (answer.success)
        TakeOver(answer.success->responseObject);
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

void NotificationsPageContent::TakeOver(const GetNotificationsPageContentResponse& response) {
    // Reached only with a successful response, so a failed load does not acknowledge anything.
    AppOf(*this).Client<RemoteNotificationsManager>().AcknowledgeNotificationPage();
    // Merges into the users known so far. Those from earlier responses stay, and a newer entry
    // replaces the one with the same id.
    for (const auto& [id, user] : response.userById)
        _userById[id] = user;
    for (const auto& [id, count] : response.goldFoundCountByLevelId)
        _goldFoundByLevelId[id] = count;
    // The offers are checked at each load. A video that becomes ready later gets its row only with
    // the next load.
    _rows = NotificationRow::Of(response, {.canSignUp = SignUpCell::ShouldDisplay(),
                                           .hasAdReady = AppOf(*this).Ads().notificationGemsVideoProvider.HasAdReady(),
                                           .hasCommunity = !AppConfig::Instance().url.discordServer.empty()});
}

int NotificationsPageContent::GetNumberOfCells(ScrollList&) {
    return static_cast<int>(_rows.size());
}

float NotificationsPageContent::GetCellViewSize(ScrollList& list, int dataIndex) {
    return list.HeightOf(TemplateOf(_rows[static_cast<size_t>(dataIndex)]));
}

CellView& NotificationsPageContent::GetCellView(ScrollList& list, int dataIndex) {
    // The index is not checked, so the list must be reloaded whenever _rows changes its size.
    const NotificationRow::Any& row = _rows[static_cast<size_t>(dataIndex)];
    const std::string_view templateName = TemplateOf(row);
    // The three kinds handled before the visit use other cell classes than NotificationCell, so
    // they must return before it.
    if (std::holds_alternative<NotificationRow::Nothing>(row))
        return list.TakeCell<CellView>(templateName);
    if (std::holds_alternative<NotificationRow::SignUp>(row))
        return list.TakeCell<SignUpCell>(templateName);
    if (const auto* day = std::get_if<NotificationRow::Day>(&row)) {
        auto& header = list.TakeCell<IconTextCell>(templateName);
        DayText::Show(day->date, *header.text);
        return header;
    }
    auto& cell = list.TakeCell<NotificationCell>(templateName);
    std::visit(
        [this, &cell](const auto& entry) {
            // Lets the visit compile for types without an overload, such as Day, which have
            // returned above. A new row type without a Fill() would also compile, but its cell
            // would keep the content of its last use.
            if constexpr (requires { Fill(cell, entry); })
                Fill(cell, entry);
        },
        row);
    return cell;
}

void NotificationsPageContent::MarkFollowed(const std::string& userId) {
    // ShowFollowButton() reads this flag when the list is redrawn, which turns the button to
    // "FOLLOWING". For an unknown id, the list is only redrawn.
    if (ZiduzezoUser* user = _userById.Find(userId))
        user->isFollowing = true;
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

void NotificationsPageContent::OnItemClaimed(const InventoryItem& item) {
    // Only these two types are checked, because only their rows have a button from
    // ShowClaimButton(). Rewards claimed in a modal lead to a new fetch instead.
    std::erase_if(_rows, [&](const NotificationRow::Any& row) {
        const auto* sold = std::get_if<SalesItem>(&row);
        const auto* tips = std::get_if<BuilderTipItem>(&row);
        return (sold && sold->id == item.id) || (tips && tips->id == item.id);
    });
    // Keeps the rule of NotificationRow::Of() that there is at least one row.
    if (_rows.empty())
        _rows.emplace_back(NotificationRow::Nothing());
    ScrollListExtensions::ReloadDataWithDeselect(_list);
}

// -- The content and actions of each kind of row

void NotificationsPageContent::Fill(NotificationCell& cell, const NotificationRow::News&) {
    const auto open = [this] {
        PulloutMenu& menu = *GetPulloutMenu();
        // Must be taken while this page is still the current one. The back button is then put on
        // the page that has replaced it.
        const auto back = PulloutMenuExtensions::WayBack(menu);
        menu.LoadPageData(ZBPageData::NewsPageData());
        menu.Page().DisplayBackButton(back);
    };
    cell.Begin("Notifications/NEWS", open);
    cell.ShowIcon("ui/icons/mail");
    cell.ShowButton("VIEW", open);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const NotificationRow::UnpassableLevels&) {
    const auto open = [this] { ProfilePageContent::DisplayOwnLevels(*GetPulloutMenu()); };
    cell.Begin("Notifications/UNPASSABLE_LEVELS", open);
    cell.ShowIcon("ui/icons/build");
    cell.ShowButton("VIEW", open);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const SalesItem& item) {
    const ItemInfo shown = item.itemInfo.value_or(item.GetItemInfo());
    // Sold and won things share the type SalesItem. An item class means a prize, and any other
    // class means the proceeds of a sale.
    const bool isPrize = ItemClass::IsItemItemClass(item.itemClass);
    cell.Begin(isPrize ? "Notifications/RAFFLE_WON" : "Notifications/ITEM_SOLD");
    cell.SetItemName(shown);
    cell.ShowItem(shown);
    ShowClaimButton(cell, item);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const BuilderTipItem& tips) {
    cell.Begin("Notifications/TIPS");
    cell.Text().SetParam("COUNT", std::to_string(tips.tipperCount));
    cell.ShowIcon("ui/icons/vote_up");
    ShowClaimButton(cell, tips);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const LevelUpInfo& levelUp) {
    cell.Begin("Notifications/LEVEL_UP");
    cell.Text().SetParam("LEVEL", std::to_string(levelUp.levelReached));
    cell.ShowIcon("ui/icons/gift");
    // The button keeps its own copy of the rewards, since _rows may be replaced before the player
    // presses it.
    cell.ShowButton("CLAIM", [this, rewards = levelUp.rewards] { _actions->ClaimRewards(rewards); });
}

void NotificationsPageContent::Fill(NotificationCell& cell, const InventoryRewards& packPresent) {
    cell.Begin("Pullout/Play/COMPLETION_GIFT");
    cell.ShowIcon("ui/icons/gift");
    cell.ShowButton("CLAIM", [this, rewards = packPresent.rewards] { _actions->ClaimRewards(rewards); });
}

void NotificationsPageContent::Fill(NotificationCell& cell, const MiscellaneousInfo& info) {
    // The text comes ready from the backend, so the term stays empty and SetText() fills the label
    // afterwards.
    cell.Begin("");
    cell.Text().SetText(info.text);
    // A figure takes precedence over an icon. With neither, both parts stay hidden, as Begin()
    // left them.
    if (info.itemInfo)
        cell.ShowItem(*info.itemInfo);
    else if (!info.icon.empty())
        cell.ShowIcon(SpriteAtlasHelper::GetIconOrCardSprite(MediaOf(*this).sprites, info.icon));
    if (info.price)
        cell.ShowPrice(*info.price);
    if (info.buttonText.empty())
        return;
    // Only ViewItems leads anywhere. For other actions the press has no effect.
    cell.ShowButton("", [this, action = info.action] {
        if (action != MiscellaneousInfo::Action::ViewItems)
            return;
        PulloutMenu& menu = *GetPulloutMenu();
        if (auto* page = PulloutMenuExtensions::LoadPage<TabbedPageContent>(menu, ZBPageData::ItemsPageData()))
            page->SelectSubPageData(SubPageData::MyItemsPageData);
    });
    // Must follow ShowButton(), which sets the label from its empty term.
    Child<Label>(cell.GetButton(), "text").SetText(info.buttonText);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const NotificationRow::VerifyAccount& account) {
    const auto open = [this] { MediaOf(*this).openAddress(AppConfig::Instance().url.discordServer); };
    cell.Begin("Notifications/VERIFY_ACCOUNT", open);
    cell.ShowIcon("ui/icons/chat");
    // A reward that is no currency is shown without a price. A missing quantity counts as 1.
    if (const auto currency = ItemClass::ToCurrencyType(account.reward.itemClass))
        cell.ShowPrice({account.reward.quantity.value_or(1), *currency});
    cell.ShowButton("Modal/COMMUNITY_JOIN", open);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const NotificationRow::GemsForAd& gems) {
    cell.Begin("Notifications/WATCH_AD_AND_EARN");
    cell.ShowIcon("ui/icons/play");
    cell.ShowPrice({gems.product.quantity.value_or(1), CurrencyType::Gems});
    // The position is worked out at the press and not here, because the row may have been scrolled
    // since. The cell is captured by reference, while the product is copied.
    cell.ShowButton("WATCH", [this, product = gems.product, &cell] {
        StartRoutine(_actions->WatchAd(product, cell.GetButton().GetComponent<Element>()->MiddleOnCanvas()));
    });
}

void NotificationsPageContent::Fill(NotificationCell& cell, const Raffle& raffle) {
    const auto open = [this, raffle] {
        ModalDisplayer& modals = *GetPulloutMenu()->modalDisplayer;
        auto& modal = modals.Create<RabbitRaffleModal>("RabbitRaffleModal");
        modal.Configure(raffle);
        modals.DisplayModal(modal);
    };
    cell.Begin("Notifications/RAFFLE", open);
    // Must come after Begin(), which stops the countdown and sets the text that holds the
    // placeholder.
    cell.SetEnd(raffle.endAt);
    // Only the first prize is shown, and a raffle without prizes has no figure.
    if (!raffle.prizes.empty())
        cell.ShowItem(raffle.prizes.front().inventoryItem.GetItemInfo());
    cell.ShowButton("VIEW", open);
}

void NotificationsPageContent::Fill(NotificationCell& cell, const Notification& notification) {
    const std::string& userId = notification.targetUser;
    const ItemInfo item = notification.clientData.itemInfo.value_or(ItemInfo());
    const auto viewProfile = [this, userId] { _actions->ViewProfile(userId); };
    const auto viewItems = [this, userId] { _actions->ViewProfile(userId, SubPageData::PlayerItemsPageData); };
    // Null if no response so far has included this player. The row then has no user name, and the
    // follow button can't be pressed.
    const ZiduzezoUser* user = _userById.Find(userId);
    switch (notification.type) {
    case NotificationType::NewFollowers:
        cell.Begin("Notifications/NEW_FOLLOWER", viewProfile);
        ShowFollowButton(cell, userId);
        break;
    case NotificationType::NewTips:
        cell.Begin("Notifications/NEW_TIP", viewProfile);
        cell.Text().SetParam("LEVEL_NAME", notification.clientData.level.value_or(Level()).name);
        cell.ShowPrice(notification.clientData.price.value_or(Price()));
        ShowFollowButton(cell, userId);
        break;
    case NotificationType::NewLevels:
        FillNewLevel(cell, notification);
        break;
    case NotificationType::ItemSaleExpired: {
        const auto viewOwnItems = [this] { GetPulloutMenu()->LoadPageData(ZBPageData::ZBPProfilePageData()); };
        cell.Begin("Notifications/SALE_EXPIRED", viewOwnItems);
        cell.ShowButton("VIEW", viewOwnItems);
        break;
    }
    // In practice this is FollowingItemOnSale, the one type that AppendDays() lets through and
    // that has no case above.
    default:
        cell.Begin("Notifications/ITEM_ON_SALE", viewItems);
        if (notification.clientData.price)
            cell.ShowPrice(*notification.clientData.price);
        cell.ShowButton("VIEW", [this, item] { StartRoutine(_actions->ViewItem(item)); });
    }
    // The item that the notification is about goes before the player's own figure. Both come after
    // the switch, because Begin() would hide them again.
    if (notification.clientData.itemInfo) {
        cell.SetItemName(item);
        cell.ShowItem(item);
    } else if (user) {
        cell.ShowItem(user->equippedRabbit.value_or(Item()));
    }
    if (user)
        cell.SetUser(*user);
}

void NotificationsPageContent::FillNewLevel(NotificationCell& cell, const Notification& notification) {
    const Level level = notification.clientData.level.value_or(Level());
    cell.Begin("Notifications/NEW_LEVEL", [this, id = notification.targetUser] { _actions->ViewProfile(id); });
    cell.Text().SetParam("LEVEL_NAME", level.name);
    // A level missing from the map counts as one with no gold found.
    const int32_t* gold = _goldFoundByLevelId.Find(level.id);
    cell.ShowGoldFound(gold ? *gold : 0);
    cell.ShowButton("PLAY", [this, notification] {
        // Looked up at the press, because a pointer taken now could be out of date after another
        // load. An unknown builder gives an empty name.
        const ZiduzezoUser* builder = _userById.Find(notification.targetUser);
        StartRoutine(_actions->PlayLevel(notification, builder ? builder->usernameDisplay : std::string()));
    });
}

void NotificationsPageContent::ShowFollowButton(const NotificationCell& cell, const std::string& userId) {
    const ZiduzezoUser* user = _userById.Find(userId);
    const bool isFollowing = user && user->isFollowing;
    cell.ShowButton(isFollowing ? "FOLLOWING" : "FOLLOW", [this, userId] { StartRoutine(_actions->Follow(userId)); });
    // Must follow ShowButton(), which makes the button pressable. A known player who isn't
    // followed can be followed, a followed one shows "FOLLOWING" without reacting, and an unknown
    // one shows "FOLLOW" without reacting.
    cell.GetButton().SetInteractable(user && !isFollowing);
}

void NotificationsPageContent::ShowClaimButton(const NotificationCell& cell, const InventoryItem& item) {
    if (ItemClass::IsCurrencyItemClass(item.itemClass))
        cell.ShowPrice(item.ClaimablePrice());
    // Copies the item, because the claim removes its row from _rows while the routine is still
    // running.
    cell.ShowButton("CLAIM", [this, item, &cell] {
        StartRoutine(_actions->Claim(item, cell.GetButton().GetComponent<Element>()->MiddleOnCanvas()));
    });
}

} // namespace warren
