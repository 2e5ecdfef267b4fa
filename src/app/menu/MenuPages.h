#pragma once

namespace warren {

class PageClasses;

// Adds the classes of the pages in `content/pages.json`, and of the tabs. A page without a class only shows its
// template.
void AddMenuPages(PageClasses& pages);

} // namespace warren
