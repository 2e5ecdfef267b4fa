#pragma once

namespace warren {

class PulloutMenu;
class PulloutMenuScene;

// Guests are asked whether they want an account.
namespace CreateAccountOffer {

// Whether he is a guest who was never asked.
bool IsDue();

// Once, so whoever asks waits for a moment in which the player is after nothing else. With the first button the player
// comes to the page where accounts are made.
void Display(PulloutMenuScene& scene);

// Before the form for reports: nobody could answer a guest.
void DisplayForBugReport(PulloutMenu& menu);

} // namespace CreateAccountOffer

} // namespace warren
