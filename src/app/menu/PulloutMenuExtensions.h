#pragma once

#include "engine/ComponentCast.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPageContent.h"

namespace warren {

// The places of the nav bar's buttons.
enum class PulloutPageIndex { Profile, Notifications, Play, Builder, Market, Search, Settings };

namespace PulloutMenuExtensions {

inline const PulloutPageData* GetPageData(const PulloutMenu& menu, PulloutPageIndex index) {
    return menu.NavBar().GetPageData(static_cast<int>(index));
}

// Opens the page and returns its content, ready to be configured. Null when something else is shown instead.
//
//     if (auto* search = PulloutMenuExtensions::LoadPage<SearchPageContent>(menu, ZBPageData::SearchPageData()))
template<class Content> Content* LoadPage(PulloutMenu& menu, const PulloutPageData* page) {
    PulloutPageContent* content = menu.LoadPageData(page);
    return content ? ComponentCast<Content>(*content) : nullptr;
}
template<class Content> Content* LoadPage(PulloutMenu& menu, PulloutPageIndex index) {
    return LoadPage<Content>(menu, GetPageData(menu, index));
}

} // namespace PulloutMenuExtensions

} // namespace warren
