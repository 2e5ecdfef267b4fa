#pragma once

#include <functional>

namespace warren {

class PulloutMenu;
class PulloutMenuScene;

// Invites guests to create an account. The action button opens the page for it in the menu.
namespace CreateAccountOffer {

// Whether the player is a guest who hasn't been invited yet.
bool IsDue();
// Shows the invitation over the level, and remembers that it was shown. Both actions are optional.
void DisplayOnce(PulloutMenuScene& scene, std::function<void()> onCreate = {}, std::function<void()> onCancel = {});
// Shows the invitation over the open menu.
void Display(PulloutMenu& menu);
// Shows the invitation before the form for bug reports, because a guest can't get a reply.
void DisplayForBugReport(PulloutMenu& menu);

} // namespace CreateAccountOffer

} // namespace warren
