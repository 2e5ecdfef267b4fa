/*
 * Finds the menu's pages by fixed names and decides which page replaces one that needs a login.
 * Each getter searches again through PulloutPageData::Find and stores nothing, so its string must
 * match the name of an existing page; a mismatch isn't noticed by the compiler, but appears as
 * null when the program runs. PulloutMenuScene gives ReplacementFor to the menu as its hook for
 * replacing pages, and uses some of the getters directly.
 */
#pragma once

#include "backend/Credential.h"
#include "backend/records/User.h"
#include "ui/pullout/PulloutPageData.h"

namespace warren {

// The pages that are opened from other pages: `menu.LoadPageData(ZBPageData::NewsPageData())`. Null if a page doesn't
// exist.
struct ZBPageData {
    // Returns the login page instead of a page that requires a login. If the player has an account on this device, the
    // login happens automatically, so it returns the account page instead.
    static const PulloutPageData* ReplacementFor(const PulloutPageData& page) {
        // Returns the address of the caller's own object, so the page must outlive the use of the
        // result. This branch can't return null, whereas the lookups below can.
        if (!page.requiresLogin || User::IsLoggedIn())
            return &page;
        // For example, a guest who opens a page with `requiresLogin` gets "login_page" if
        // KnownEmail() is empty, and "account_page" if it isn't. The replacement isn't checked for
        // `requiresLogin` again here.
        return Credential::KnownEmail().empty() ? LoginPageData() : AccountPageData();
    }

    // Also the replacement for guests without a known email, so without this page ReplacementFor()
    // would return null for them.
    static const PulloutPageData* LoginPageData() { return PulloutPageData::Find("login_page"); }
    static const PulloutPageData* ForgotPasswordPageData() { return PulloutPageData::Find("forgot_password_page"); }
    static const PulloutPageData* CreateAccountPageData() { return PulloutPageData::Find("create_account_page"); }
    static const PulloutPageData* ConfirmEmailPageData() { return PulloutPageData::Find("confirm_email_page"); }
    // PulloutMenuScene dereferences this result to place a badge, so the page must exist.
    static const PulloutPageData* NotificationsPageData() { return PulloutPageData::Find("notifications_page"); }
    static const PulloutPageData* PlayPageData() { return PulloutPageData::Find("play_page"); }
    static const PulloutPageData* BuilderUpgradesPageData() { return PulloutPageData::Find("builder_upgrades_page"); }
    // Must exist for the same reason as the notifications page: its badge for new items is placed
    // by its position in the bar.
    static const PulloutPageData* ItemsPageData() { return PulloutPageData::Find("items_page"); }
    static const PulloutPageData* AttachRingPageData() { return PulloutPageData::Find("attach_ring_page"); }
    static const PulloutPageData* MergeItemsPageData() { return PulloutPageData::Find("merge_items_page"); }
    static const PulloutPageData* ConfirmMergeItemsPageData() {
        return PulloutPageData::Find("confirm_merge_items_page");
    }
    static const PulloutPageData* MergedItemRevealPageData() {
        // Always null: the merged item is shown on the previous page, so it has no page of its own.
        return PulloutPageData::Find("merged_item_reveal_page");
    }
    static const PulloutPageData* GraphicsPageData() { return PulloutPageData::Find("graphics_page"); }
    // Also the replacement for players who aren't logged in but whose email is known.
    static const PulloutPageData* AccountPageData() { return PulloutPageData::Find("account_page"); }
    static const PulloutPageData* PerformancePageData() { return PulloutPageData::Find("performance_page"); }
    static const PulloutPageData* KeysPageData() { return PulloutPageData::Find("keys_page"); }
    static const PulloutPageData* LanguagePageData() { return PulloutPageData::Find("language_page"); }
    static const PulloutPageData* ChangeUsernamePageData() { return PulloutPageData::Find("change_username_page"); }
    static const PulloutPageData* SellItemPageData() { return PulloutPageData::Find("sell_item_page"); }
    static const PulloutPageData* ConfirmSellItemPageData() { return PulloutPageData::Find("confirm_sell_item_page"); }
    static const PulloutPageData* RecentlyPlayedPageData() { return PulloutPageData::Find("recently_played_page"); }
    static const PulloutPageData* ChangeEmailPageData() { return PulloutPageData::Find("change_email_page"); }
    static const PulloutPageData* ConfirmEmailChangePageData() {
        return PulloutPageData::Find("confirm_email_change_page");
    }
    static const PulloutPageData* ChangePasswordPageData() { return PulloutPageData::Find("change_password_page"); }
    static const PulloutPageData* DeleteAccountPageData() { return PulloutPageData::Find("delete_account_page"); }
    static const PulloutPageData* NewsPageData() { return PulloutPageData::Find("news_page"); }
    static const PulloutPageData* SearchPageData() { return PulloutPageData::Find("search_page"); }
    static const PulloutPageData* NotificationSettingsPageData() {
        return PulloutPageData::Find("notification_settings_page");
    }
    static const PulloutPageData* PrivacyPageData() { return PulloutPageData::Find("privacy_page"); }
    // PulloutMenuScene sets this as the menu's initial page, which it can override for a single
    // opening.
    static const PulloutPageData* ZBPProfilePageData() { return PulloutPageData::Find("zbp_profile_page"); }
    static const PulloutPageData* ZBPSettingsPageData() { return PulloutPageData::Find("zbp_settings_page"); }
};

} // namespace warren
