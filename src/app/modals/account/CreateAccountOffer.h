#pragma once

namespace warren {

class PulloutMenu;

// Guests are asked whether they want an account.
namespace CreateAccountOffer {

// Before the form for reports: nobody could answer a guest.
void DisplayForBugReport(PulloutMenu& menu);

} // namespace CreateAccountOffer

} // namespace warren
