/*
 * Ties page names to the content classes that run them, so a page can be made from its name alone.
 * The table is filled through one PageClasses object, which the caller owns and passes in. Pages
 * are added first under literal names, then tabs under the constants of SubPageData.
 * TabbedPageContent later asks a PageClasses for a tab by such a name and gets back the content
 * built for it. The concrete classes are needed only here, since callers see just the function
 * declared in the header.
 */
#include "app/menu/MenuPages.h"

#include "app/menu/SubPageData.h"
#include "app/menu/account/AccountPageContent.h"
#include "app/menu/account/ChangeEmailPageContent.h"
#include "app/menu/account/ChangePasswordPageContent.h"
#include "app/menu/account/ChangeUsernamePageContent.h"
#include "app/menu/account/ConfirmEmailPageContent.h"
#include "app/menu/account/CreateAccountPageContent.h"
#include "app/menu/account/DeleteAccountPageContent.h"
#include "app/menu/account/ForgotPasswordPageContent.h"
#include "app/menu/account/LoginPageContent.h"
#include "app/menu/collection/AttachRingPageContent.h"
#include "app/menu/collection/UserItemCollectionSubPageContent.h"
#include "app/menu/hints/HintsPageContent.h"
#include "app/menu/items/ConfirmSellItemPageContent.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/items/MarketSubPageContent.h"
#include "app/menu/items/SellItemPageContent.h"
#include "app/menu/merge/ConfirmMergeItemsPageContent.h"
#include "app/menu/merge/MergeItemsPageContent.h"
#include "app/menu/news/NewsPageContent.h"
#include "app/menu/notifications/NotificationsPageContent.h"
#include "app/menu/play/CommunitySubPageContent.h"
#include "app/menu/play/KingdomSubPageContent.h"
#include "app/menu/play/PlayPageContent.h"
#include "app/menu/play/RecentlyPlayedPageContent.h"
#include "app/menu/profile/FollowsPageContent.h"
#include "app/menu/profile/PlayerLevelsPageContent.h"
#include "app/menu/profile/ProfileItemsSubPageContent.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "app/menu/search/SearchPageContent.h"
#include "app/menu/settings/GraphicsPageContent.h"
#include "app/menu/settings/KeysPageContent.h"
#include "app/menu/settings/LanguagePageContent.h"
#include "app/menu/settings/NotificationSettingsPageContent.h"
#include "app/menu/settings/PerformancePageContent.h"
#include "app/menu/settings/PrivacyPageContent.h"
#include "app/menu/settings/SettingsPageContent.h"
#include "shell/menu/PageClasses.h"

namespace warren {

// To add a page, include its content class above and add it under the exact name the page has in
// the JSON. A misspelt name still compiles, because the link between the two is only text.
void AddMenuPages(PageClasses& pages) {
    pages.Add<AccountPageContent>("account_page");
    pages.Add<AttachRingPageContent>("attach_ring_page");
    pages.Add<ChangeEmailPageContent>("change_email_page");
    pages.Add<ChangePasswordPageContent>("change_password_page");
    pages.Add<ChangeUsernamePageContent>("change_username_page");
    // Two confirmation pages with similar names: this one belongs to a change of address and the
    // next one is separate. Swapping the two strings would compile and put the wrong content on
    // both pages.
    pages.Add<ConfirmEmailChangePageContent>("confirm_email_change_page");
    pages.Add<ConfirmEmailPageContent>("confirm_email_page");
    pages.Add<ConfirmMergeItemsPageContent>("confirm_merge_items_page");
    pages.Add<ConfirmSellItemPageContent>("confirm_sell_item_page");
    pages.Add<CreateAccountPageContent>("create_account_page");
    pages.Add<DeleteAccountPageContent>("delete_account_page");
    pages.Add<ForgotPasswordPageContent>("forgot_password_page");
    pages.Add<GraphicsPageContent>("graphics_page");
    pages.Add<HintsPageContent>("hints_page");
    pages.Add<ItemsPageContent>("items_page");
    pages.Add<KeysPageContent>("keys_page");
    pages.Add<LanguagePageContent>("language_page");
    pages.Add<LoginPageContent>("login_page");
    pages.Add<MergeItemsPageContent>("merge_items_page");
    pages.Add<NewsPageContent>("news_page");
    // The settings for notifications and the notifications themselves are separate pages, so keep
    // the singular and plural names apart.
    pages.Add<NotificationSettingsPageContent>("notification_settings_page");
    pages.Add<NotificationsPageContent>("notifications_page");
    pages.Add<PerformancePageContent>("performance_page");
    pages.Add<PlayPageContent>("play_page");
    pages.Add<PrivacyPageContent>("privacy_page");
    pages.Add<RecentlyPlayedPageContent>("recently_played_page");
    pages.Add<SearchPageContent>("search_page");
    pages.Add<SellItemPageContent>("sell_item_page");
    // The names of these last two pages carry a prefix that their classes lack, so a name can't be
    // derived from its class.
    pages.Add<ProfilePageContent>("zbp_profile_page");
    pages.Add<SettingsPageContent>("zbp_settings_page");

    // From here on come tabs. Their classes must derive from SubPageContent, because
    // TabbedPageContent::LoadSubPageData casts what it gets to that type and uses the result
    // without a null check.
    pages.Add<MarketSubPageContent>(SubPageData::MarketPageData);
    pages.Add<MyItemsSubPageContent>(SubPageData::MyItemsPageData);
    pages.Add<KingdomSubPageContent>(SubPageData::KingdomPageData);
    pages.Add<CommunitySubPageContent>(SubPageData::CommunityPageData);
    pages.Add<ProfileItemsSubPageContent>(SubPageData::PlayerItemsPageData);
    pages.Add<PlayerLevelsPageContent>(SubPageData::LevelsPageData);
    // Followers and following are two tabs with a class each, and both names come from
    // SubPageData.
    pages.Add<FollowersPageContent>(SubPageData::FollowersPageData);
    pages.Add<FollowingPageContent>(SubPageData::FollowingPageData);
}

} // namespace warren
