#include "app/menu/account/AccountPageContent.h"

#include "backend/AppConfig.h"
#include "backend/Credential.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "engine/ListenWhileAlive.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/ButtonExtensions.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <cctype>

namespace warren {

namespace {

// Shortens a wallet's address to its first and last characters.
std::string Shorten(const std::string& address) {
    constexpr size_t Begin = 6;
    constexpr size_t End = 4;
    std::string text = address.size() <= Begin + End
                           ? address
                           : address.substr(0, Begin) + "..." + address.substr(address.size() - End);
    std::ranges::transform(text, text.begin(), [](unsigned char character) { return std::toupper(character); });
    return text;
}

} // namespace

void AccountPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    AddPage("Settings/LANGUAGE", "ui/icons/globe", ZBPageData::LanguagePageData());
    if (!User::IsLoggedIn() && !Credential::KnownEmail().empty())
        return AddPendingLogin();
    if (User::IsConfirmedUser()) {
        AddPage("Settings/CHANGE_EMAIL", "ui/icons/mail", ZBPageData::ChangeEmailPageData());
        AddPage("Settings/CHANGE_USERNAME", "ui/icons/edit", ZBPageData::ChangeUsernamePageData());
        AddPage("Settings/CHANGE_PASSWORD", "ui/icons/key", ZBPageData::ChangePasswordPageData());
        AddWallet();
        AddPage("Settings/DELETE_ACCOUNT", "ui/icons/trash", ZBPageData::DeleteAccountPageData());
        rows.AddButton("Settings/LOG_OUT", "ui/icons/exit", [this] {
            UserAppSession::AddButtonPressEvent("LOGOUT");
            (void)AppOf(*this).Logout();
        });
    } else {
        AddGuestRow("CREATE_ACCOUNT", "ui/icons/profile", ZBPageData::CreateAccountPageData());
        AddGuestRow("LOGIN", "ui/icons/key", ZBPageData::LoginPageData());
    }
}

// Adds a row that opens the page. The page's back button leads here, instead of to the settings.
void AccountPageContent::AddPage(const char* term, const char* icon, const PulloutPageData* page) {
    rows.AddButton(term, icon, [this, page] {
        PulloutPage& shown = *GetPulloutPage();
        shown.GetPulloutMenu().LoadPageData(page);
        shown.DisplayBackButton(*ZBPageData::AccountPageData());
    });
}

// Shows the account's address instead of the rows for logging in, which need the backend. The game logs in by itself
// once the backend responds.
void AccountPageContent::AddPendingLogin() {
    SettingsButtonCellData& row = rows.AddButton("", "ui/icons/profile", [this] {
        if (User::IsLoggedIn()) // the game may have logged in since the row was created
            Reload();
        else
            Toast::DisplayError("Errors/GOES_ON_ONCE_CONNECTED");
    });
    row.localizedText = Credential::KnownEmail();
}

void AccountPageContent::AddGuestRow(const char* term, const char* icon, const PulloutPageData* page) {
    rows.AddButton(term, icon, [this, term, page] {
        UserAppSession::AddButtonPressEvent(term, {{"location", "account_page"}});
        GetPulloutMenu()->LoadPageData(page);
    });
}

// Adds a button that disconnects the player's wallet, or one that leads to the website, where a wallet can be
// connected.
void AccountPageContent::AddWallet() {
    const std::string& website = AppConfig::Instance().url.website;
    const std::string& address = User::Current().ethAddress;
    if (!address.empty()) {
        SettingsButtonCellData& row = rows.AddButton("", "ui/icons/link", [this] { OnDisconnectWalletPressed(); });
        row.localizedText = MediaOf(*this).terms.Get("Settings/DISCONNECT_WALLET") + " " + Shorten(address);
    } else if (!website.empty()) {
        rows.AddButton("Settings/CONNECT_WALLET", "ui/icons/link",
                       [this, website] { MediaOf(*this).openAddress(website + "/login"); });
    } else {
        return;
    }
    _resumed = ListenWhileAlive(*this, AppOf(*this).GetProgram().OnResume(), [this] {
        if (IsActiveAndEnabled())
            StartRoutine(FetchWallet());
    });
}

void AccountPageContent::OnDisconnectWalletPressed() {
    PulloutActionSheet& sheet = GetPulloutPage()->ActionSheet();
    sheet.Configure([this](PulloutActionSheet& asked) {
        StartRoutine(Disconnect());
        asked.Dismiss();
    });
    sheet.Text().SetTerm("ARE_YOU_SURE");
    Child<Label>(sheet.PrimaryButton(), "text").SetTerm("DISCONNECT");
    ButtonExtensions::MakeRedButton(sheet.PrimaryButton());
    sheet.Display();
}

Routine AccountPageContent::Disconnect() {
    ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().UnlinkEthAddress();
    busy.End();
    if (result.success)
        Reload();
    else if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

// Fetches the wallet again, because the player may have connected it on the website.
Routine AccountPageContent::FetchWallet() {
    ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().GetProperty("ethAddress", this);
    busy.End();
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    const std::string before = User::Current().ethAddress;
    if (!result.success || result.success->responseObject.ethAddress == before)
        co_return; // nothing has changed, so the page stays as it is
    User::Current().ethAddress = result.success->responseObject.ethAddress;
    Reload();
}

void AccountPageContent::Reload() const {
    GetPulloutMenu()->LoadPageData(ZBPageData::AccountPageData());
}

} // namespace warren
