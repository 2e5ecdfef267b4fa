#pragma once

namespace warren {

class PulloutMenu;
class PulloutPageContent;
struct PulloutPageData;
class SceneObject;

// Which class stands behind each page of the menu, and who may see it.
namespace MenuPages {

PulloutPageContent& Make(const PulloutPageData& page, SceneObject& area);

// The login page instead of one that only a player who is logged in may see.
const PulloutPageData* ReplacementFor(const PulloutPageData& page);

// That the menu opens with.
const PulloutPageData* First(const PulloutMenu& menu);

} // namespace MenuPages

} // namespace warren
