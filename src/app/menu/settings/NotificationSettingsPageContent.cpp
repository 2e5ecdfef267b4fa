/*
 * Builds a toggle for each type of notification. A type is stored under its number, either in the
 * map of the account or in the one for this game. Getters and handlers look for the right map on
 * each call and keep no reference to it, so they work on the records that are current at that
 * time. After a change the settings are sent.
 */
#include "app/menu/settings/NotificationSettingsPageContent.h"

#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "shell/App.h"
#include "shell/session/SettingsSender.h"

namespace warren {

namespace {

// The settings that contain this type of notification: those of the account, or those for this game only.
OrderedMap<bool>& SettingsWith(const std::string& type) {
    OrderedMap<bool>& ofAccount = UserData::Current().notificationsEnabledByType;
    // Tests whether the account has an entry, not whether the entry is true: a type switched off
    // there still belongs to the account. A type found in neither map is handled in the one for
    // this game.
    return ofAccount.Find(type) ? ofAccount : ZBPUserAppData::Current().notificationsEnabledByType;
}

} // namespace

void NotificationSettingsPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    AddType("Settings/NEW_LEVELS", "ui/icons/kingdom", NotificationType::NewLevels);
    AddType("Settings/NEW_TIPS", "ui/icons/gift", NotificationType::NewTips);
    AddType("Settings/NEW_FOLLOWERS", "ui/icons/people", NotificationType::NewFollowers);
    AddType("Settings/NEW_ITEMS", "ui/icons/items", NotificationType::NewItems);
    AddType("Settings/NEW_ITEMS_FOR_SALE", "ui/icons/market", NotificationType::FollowingItemOnSale);
    AddType("Settings/ITEM_SOLD", "ui/icons/sell", NotificationType::ItemSold);
    AddType("Settings/ITEM_SALE_EXPIRED", "ui/icons/clock", NotificationType::ItemSaleExpired);
    if (User::IsConfirmedUser()) // guests don't get this row, because they have no e-mail address
        AddType("Settings/EMAIL_NOTIFICATIONS", "ui/icons/mail", NotificationType::Emails);
}

void NotificationSettingsPageContent::AddType(const char* term, const char* icon, NotificationType type) {
    // The key is the enum's value as decimal text, so a value of 3 becomes "3". Renumbering the
    // enum would tie stored entries to other types.
    const std::string key = std::to_string(static_cast<int>(type));
    rows.AddToggle(
        term, icon,
        [key] {
            // A type without an entry is shown as off.
            const bool* isEnabled = SettingsWith(key).Find(key);
            return isEnabled && *isEnabled;
        },
        [this, key](bool isOn) {
            SettingsWith(key)[key] = isOn;
            AppOf(*this).Settings().Send();
        });
}

} // namespace warren
