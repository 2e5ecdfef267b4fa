#pragma once

namespace warren {

class PageClasses;

// The class behind each page of `content/pages.json`, and behind each tab. Without one it only shows its template.
void AddMenuPages(PageClasses& pages);

} // namespace warren
