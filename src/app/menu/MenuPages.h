#pragma once

namespace warren {

class PulloutNavBar;
class PulloutPageContent;
struct PulloutPageData;
class SceneObject;

// Which class stands behind each page of the menu, and who may see it.
namespace MenuPages {

PulloutPageContent& Make(const PulloutPageData& page, SceneObject& area);

// The login page instead of one that only a player who is logged in may see.
const PulloutPageData* ReplacementFor(const PulloutPageData& page);

// Of those that exist, in the order of the nav bar.
const PulloutPageData* First(const PulloutNavBar& navBar);

} // namespace MenuPages

} // namespace warren
