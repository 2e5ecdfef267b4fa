#pragma once

#include "app/menu/SubPageContent.h"

#include <string_view>
#include <vector>

namespace warren {

class PageClasses;
class Tabs;
class Toggle;

// A page with tabs, made from a template that is a "tabbed_page". Only the content of the open tab exists.
class TabbedPageContent : public PulloutPageContent {
public:
    bool staticTitleText = false; // if false, the page has the title of its current tab

    // Whether the screen is low, as on a phone held sideways, so that the rows need all the space.
    bool IsLow() const;

    SubPageContent* CurrentSubPageContent() const { return _current.Get(); }

    // Opens a tab by its name in `SubPageData`, if the page has that tab. Returns the content of the open tab, ready to
    // be configured.
    SubPageContent* SelectSubPageData(std::string_view subPage);
    // Null if there is no such tab.
    Toggle* HeaderButtonForSubPageData(std::string_view subPage) const;

    // Overrides must call this first.
    void OnCreate() override;

protected:
    // Sets the content of the tabs, from left to right, by the names in `SubPageData`. Call this before the page
    // starts.
    void SetTabs(const PageClasses& classes, std::vector<std::string_view> subPages);

    // Hides the title bar if the screen is low. For pages whose tabs say the same as the title.
    void HideTitleIfLow() const;

private:
    SceneObject& LoadSubPageData(int index, SceneObject& place);
    int IndexOf(std::string_view subPage) const;

    const PageClasses* _classes = nullptr;
    std::vector<std::string_view> _subPages;
    Tabs* _tabs = nullptr;
    Ref<SubPageContent> _current;
};

} // namespace warren
