#include "app/menu/MenuPages.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/ZBPageData.h"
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
#include "app/menu/hints/HintsPageContent.h"
#include "app/menu/items/ConfirmSellItemPageContent.h"
#include "app/menu/items/ItemsPageContent.h"
#include "app/menu/items/SellItemPageContent.h"
#include "app/menu/merge/ConfirmMergeItemsPageContent.h"
#include "app/menu/merge/MergeItemsPageContent.h"
#include "app/menu/news/NewsPageContent.h"
#include "app/menu/notifications/NotificationsPageContent.h"
#include "app/menu/play/PlayPageContent.h"
#include "app/menu/play/RecentlyPlayedPageContent.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "app/menu/search/SearchPageContent.h"
#include "app/menu/settings/GraphicsPageContent.h"
#include "app/menu/settings/KeysPageContent.h"
#include "app/menu/settings/LanguagePageContent.h"
#include "app/menu/settings/NotificationSettingsPageContent.h"
#include "app/menu/settings/PerformancePageContent.h"
#include "app/menu/settings/PrivacyPageContent.h"
#include "app/menu/settings/SettingsPageContent.h"
#include "backend/records/User.h"
#include "engine/TextMap.h"
#include "ui/Canvas.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren::MenuPages {

namespace {

using Maker = PulloutPageContent& (*)(Canvas& canvas, const std::string& templateName, SceneObject& area);

template<class Content>
PulloutPageContent& MakeContent(Canvas& canvas, const std::string& templateName, SceneObject& area) {
    return canvas.Make<Content>(templateName, &area);
}

// The class behind each page of `content/pages.json`; those without one only show their template.
const TextMap<Maker> Makers = {
    {"account_page", MakeContent<AccountPageContent>},
    {"attach_ring_page", MakeContent<AttachRingPageContent>},
    {"change_email_page", MakeContent<ChangeEmailPageContent>},
    {"change_password_page", MakeContent<ChangePasswordPageContent>},
    {"change_username_page", MakeContent<ChangeUsernamePageContent>},
    {"confirm_email_change_page", MakeContent<ConfirmEmailChangePageContent>},
    {"confirm_email_page", MakeContent<ConfirmEmailPageContent>},
    {"confirm_merge_items_page", MakeContent<ConfirmMergeItemsPageContent>},
    {"confirm_sell_item_page", MakeContent<ConfirmSellItemPageContent>},
    {"create_account_page", MakeContent<CreateAccountPageContent>},
    {"delete_account_page", MakeContent<DeleteAccountPageContent>},
    {"forgot_password_page", MakeContent<ForgotPasswordPageContent>},
    {"graphics_page", MakeContent<GraphicsPageContent>},
    {"hints_page", MakeContent<HintsPageContent>},
    {"items_page", MakeContent<ItemsPageContent>},
    {"keys_page", MakeContent<KeysPageContent>},
    {"language_page", MakeContent<LanguagePageContent>},
    {"login_page", MakeContent<LoginPageContent>},
    {"merge_items_page", MakeContent<MergeItemsPageContent>},
    {"news_page", MakeContent<NewsPageContent>},
    {"notification_settings_page", MakeContent<NotificationSettingsPageContent>},
    {"notifications_page", MakeContent<NotificationsPageContent>},
    {"performance_page", MakeContent<PerformancePageContent>},
    {"play_page", MakeContent<PlayPageContent>},
    {"privacy_page", MakeContent<PrivacyPageContent>},
    {"recently_played_page", MakeContent<RecentlyPlayedPageContent>},
    {"search_page", MakeContent<SearchPageContent>},
    {"sell_item_page", MakeContent<SellItemPageContent>},
    {"zbp_profile_page", MakeContent<ProfilePageContent>},
    {"zbp_settings_page", MakeContent<SettingsPageContent>},
};

} // namespace

PulloutPageContent& Make(const PulloutPageData& page, SceneObject& area) {
    const auto maker = Makers.find(page.name);
    const Maker make = maker == Makers.end() ? MakeContent<PulloutPageContent> : maker->second;
    return make(*area.GetComponent<Element>()->GetCanvas(), page.pageContentTemplate, area);
}

const PulloutPageData* ReplacementFor(const PulloutPageData& page) {
    return page.requiresLogin && !User::IsLoggedIn() ? ZBPageData::LoginPageData() : &page;
}

const PulloutPageData* First(const PulloutMenu& menu) {
    for (const PulloutPageIndex index : {PulloutPageIndex::Profile, PulloutPageIndex::Play}) {
        if (const PulloutPageData* page = PulloutMenuExtensions::GetPageData(menu, index))
            return page;
    }
    return ZBPageData::ZBPSettingsPageData();
}

} // namespace warren::MenuPages
