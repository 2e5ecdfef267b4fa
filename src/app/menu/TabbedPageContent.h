#pragma once

#include "app/menu/SubPageContent.h"

#include <string_view>
#include <vector>

namespace warren {

class PageClasses;
class Tabs;
class Toggle;

// A page with tabs, made from a template that is a "tabbed_page". One tab's content is alive at a time.
class TabbedPageContent : public PulloutPageContent {
public:
    bool staticTitleText = false; // otherwise the page's title is that of its tab

    // On a phone held sideways the rows need what room there is.
    bool IsLow() const;

    SubPageContent* CurrentSubPageContent() const { return _current.Get(); }

    // By their names in `SubPageData`. One that has no tab changes nothing. Returns what is shown then, ready to be
    // configured.
    SubPageContent* SelectSubPageData(std::string_view subPage);
    // Null for one without a tab.
    Toggle* HeaderButtonForSubPageData(std::string_view subPage) const;

    // Whoever overrides it calls it first.
    void OnCreate() override;

protected:
    // What stands behind the template's tabs, from the left, by the names of their classes and templates. To be called
    // before the page starts.
    void SetTabs(const PageClasses& classes, std::vector<std::string_view> subPages);

    // A low page is left without its title. For those whose tabs say as much.
    void SpareTitle() const;

private:
    SceneObject& LoadSubPageData(int index, SceneObject& place);
    int IndexOf(std::string_view subPage) const;

    const PageClasses* _classes = nullptr;
    std::vector<std::string_view> _subPages;
    Tabs* _tabs = nullptr;
    Ref<SubPageContent> _current;
};

} // namespace warren
