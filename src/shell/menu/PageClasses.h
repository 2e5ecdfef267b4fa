#pragma once

#include "engine/TextMap.h"
#include "ui/Canvas.h"
#include "ui/pullout/PulloutPageContent.h"

#include <string>
#include <string_view>

namespace warren {

// The classes of the menu's pages and of their tabs, by name. Each module registers its own:
//
//     app.Pages().Add<NewsPageContent>("news_page");
class PageClasses {
public:
    template<class Content> void Add(std::string_view name) { _makers[std::string(name)] = MakeContent<Content>; }
    bool Has(std::string_view name) const { return _makers.contains(name); }

    // Without a registered class, the page only shows its template.
    PulloutPageContent& Make(std::string_view name, const std::string& templateName, SceneObject& place) const {
        const auto maker = _makers.find(name);
        const Maker make = maker == _makers.end() ? MakeContent<PulloutPageContent> : maker->second;
        return make(*place.GetComponent<Element>()->GetCanvas(), templateName, place);
    }

private:
    using Maker = PulloutPageContent& (*)(Canvas&, const std::string& templateName, SceneObject& place);

    template<class Content>
    static PulloutPageContent& MakeContent(Canvas& canvas, const std::string& templateName, SceneObject& place) {
        return canvas.Make<Content>(templateName, &place);
    }

    TextMap<Maker> _makers;
};

} // namespace warren
