#pragma once

namespace warren {

class Component;
class PulloutMenu;
class PulloutPage;

// Find the page or menu that contains a component, such as a row of a list. Null outside of the menu.
namespace PulloutPageNav {

PulloutPage* FindPulloutPage(const Component& part);
PulloutMenu* FindPulloutMenu(const Component& part);

} // namespace PulloutPageNav

} // namespace warren
