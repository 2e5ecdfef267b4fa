/*
 * Builds a toggle that allows others to watch, and a button for each legal document with a
 * configured address. IsNeeded and OnCreate rest on the same conditions, so the page counts as
 * needed exactly when it would get a row. A new kind of row therefore has to be considered in
 * both.
 */
#include "app/menu/settings/PrivacyPageContent.h"

#include "backend/AppConfig.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "backend/records/UserData.h"
#include "shell/App.h"
#include "shell/links/Invitation.h"
#include "shell/session/SettingsSender.h"

namespace warren {

namespace {

bool CanBeWatched() {
    return User::IsLoggedIn() && !Invitation::IsAlone();
}

} // namespace

bool PrivacyPageContent::HasDocuments() {
    const AppConfig::Url& url = AppConfig::Instance().url;
    // One address is enough: with terms of service but no privacy policy, this is true and
    // OnCreate adds a single document.
    return !url.privacyPolicy.empty() || !url.tos.empty();
}

bool PrivacyPageContent::IsNeeded() {
    return CanBeWatched() || HasDocuments();
}

void PrivacyPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    // Checked only while the page is created, so a later login doesn't add the toggle to it.
    if (CanBeWatched()) {
        rows.AddToggle(
            "Settings/ALLOW_SPECTATE", "ui/icons/eye", [] { return ZBPUserAppData::Current().spectateEnabled; },
            [this](bool isOn) {
                UserAppSession::AddButtonPressEvent("SETTING_SPECTATE", {{"enabled", isOn ? "true" : "false"}});
                ZBPUserAppData::Current().spectateEnabled = isOn;
                AppOf(*this).Settings().Send();
            });
    }
    const AppConfig::Url& url = AppConfig::Instance().url;
    AddDocument("Settings/PRIVACY_POLICY", "ui/icons/lock", "PRIVACY_POLICY", url.privacyPolicy);
    AddDocument("Settings/TOS", "ui/icons/info", "TOS", url.tos);
}

void PrivacyPageContent::AddDocument(const char* term, const char* icon, const char* event,
                                     const std::string& address) {
    if (address.empty())
        return;
    // Copies the address, but keeps `event` as a pointer, so its text must outlive the row. String
    // literals do.
    rows.AddButton(term, icon, [this, event, address] {
        UserAppSession::AddButtonPressEvent(event);
        MediaOf(*this).openAddress(address);
    });
}

} // namespace warren
