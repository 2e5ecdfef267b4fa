#pragma once

namespace warren {

class PulloutNavBar;
class PulloutPageContent;
struct PulloutPageData;
class SceneObject;

// Which class stands behind each page of the menu.
namespace MenuPages {

PulloutPageContent& Make(const PulloutPageData& page, SceneObject& area);

// Of those that exist, in the order of the nav bar.
const PulloutPageData* First(const PulloutNavBar& navBar);

} // namespace MenuPages

} // namespace warren
