#pragma once

namespace warren {

class Component;
class PulloutMenu;
class PulloutPage;

// For what stands somewhere in a page, as its rows do. Null outside of the menu.
namespace PulloutPageNav {

PulloutPage* FindPulloutPage(const Component& part);
PulloutMenu* FindPulloutMenu(const Component& part);

} // namespace PulloutPageNav

} // namespace warren
