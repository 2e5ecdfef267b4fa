#pragma once

#include "app/menu/SubPageContent.h"
#include "ui/Canvas.h"

#include <functional>
#include <string>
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

    SubPageContent* CurrentSubPageContent() const { return _current.Get(); }

    // By their names in `SubPageData`. One that has no tab changes nothing. Returns what is shown then, ready to be
    // configured.
    SubPageContent* SelectSubPageData(std::string_view subPage);
    SubPageContent* ReloadCurrentSubPage();
    // Null for one without a tab.
    Toggle* HeaderButton(std::string_view subPage) const;

    // Whoever overrides it calls it first.
    void OnCreate() override;

protected:
    // For the next of the template's tabs, from the left. To be called before the page starts.
    template<class Content> void AddTab(std::string_view subPage) {
        _subPages.push_back({std::string(subPage), [](Canvas& canvas, const std::string& name, SceneObject& place) {
                                 return static_cast<SubPageContent*>(&canvas.Make<Content>(name, &place));
                             }});
    }
    // With the class that a room has handed in under that name.
    void AddTab(std::string_view subPage, const PageClasses& classes);
    void ClearTabs() { _subPages.clear(); }

private:
    struct SubPage {
        std::string name;
        std::function<SubPageContent*(Canvas&, const std::string& name, SceneObject& place)> make;
    };

    SceneObject& MakeSubPage(int index, SceneObject& place);
    int IndexOf(std::string_view subPage) const;

    std::vector<SubPage> _subPages;
    Tabs* _tabs = nullptr;
    Ref<SubPageContent> _current;
};

} // namespace warren
