#pragma once

#include <functional>

namespace warren {

class PulloutMenu;
class PulloutMenuScene;

// Invites guests to create an account. Whoever wants one comes to the page for it in the menu.
namespace CreateAccountOffer {

// Whether the player is a guest who hasn't been invited yet.
bool IsDue();
// Over the level, once for each player. Both actions are optional.
void DisplayOnce(PulloutMenuScene& scene, std::function<void()> onCreate = {}, std::function<void()> onCancel = {});
// Over the open menu, however often.
void Display(PulloutMenu& menu);
// Before the form for reports: nobody could answer a guest.
void DisplayForBugReport(PulloutMenu& menu);

} // namespace CreateAccountOffer

} // namespace warren
