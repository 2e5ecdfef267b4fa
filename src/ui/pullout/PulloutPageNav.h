#pragma once

namespace warren {

class Component;
class PulloutMenu;
class PulloutPage;

// Functions that find the page or menu that contains a component, such as a row of a list. They return null outside of
// the menu.
namespace PulloutPageNav {

PulloutPage* FindPulloutPage(const Component& part);
PulloutMenu* FindPulloutMenu(const Component& part);

} // namespace PulloutPageNav

} // namespace warren
