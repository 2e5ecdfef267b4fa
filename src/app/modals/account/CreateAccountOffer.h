#pragma once

#include <functional>

namespace warren {

class PulloutMenu;
class PulloutMenuScene;

// Guests are asked whether they want an account.
namespace CreateAccountOffer {

// Whether he is a guest who was never asked.
bool IsDue();

// Once, so whoever asks waits for a moment in which the player is after nothing else. With the first button the player
// comes to the page where accounts are made; `onCreate` runs before, `onCancel` when he would rather go on.
void Display(PulloutMenuScene& scene, std::function<void()> onCreate, std::function<void()> onCancel);

// Before the form for reports: nobody could answer a guest.
void DisplayForBugReport(PulloutMenu& menu);

} // namespace CreateAccountOffer

} // namespace warren
