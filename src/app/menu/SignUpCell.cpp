/*
 * Shows guests a sign-up row and, when pressed, records where that happened and opens the account
 * creation page with a way back.
 */
#include "app/menu/SignUpCell.h"

#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "shell/menu/ZBPageData.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageNav.h"

namespace warren {

bool SignUpCell::ShouldDisplay() {
    return User::IsGuestUser();
}

void SignUpCell::OnButtonClick() {
    IconTextButtonCell::OnButtonClick();
    PulloutMenu& menu = *PulloutPageNav::FindPulloutMenu(*this);
    // Read before the next page loads, as the menu's current page is a different one afterwards.
    const PulloutPageData& before = *menu.CurrentPageData();
    UserAppSession::AddButtonPressEvent("SIGN_UP", {{"location", before.name}});
    if (menu.LoadPageData(ZBPageData::CreateAccountPageData()))
        menu.Page().DisplayBackButton(before);
}

} // namespace warren
