#pragma once

namespace warren {

class PageClasses;

// The class behind each page of `content/pages.json`; those without one only show their template.
void AddMenuPages(PageClasses& pages);

} // namespace warren
