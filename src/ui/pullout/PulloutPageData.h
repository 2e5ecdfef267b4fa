#pragma once

#include "engine/RecordFwd.h"

#include <string>
#include <string_view>

namespace warren {

// A page of the menu, as `content/pages.json` lists it.
struct PulloutPageData {
    std::string name;
    std::string titleTerm;
    std::string pageHeaderTemplate; // may be empty
    std::string pageContentTemplate;
    bool reloadOnReselect = false; // asking for the page that is shown builds it anew
    bool requiresLogin = true;
    std::string viewEvent; // what is noted when a player sees it

    // There is one of each, which lives as long as the program. Null for a page that doesn't exist.
    static const PulloutPageData* Find(std::string_view name);
};

template<> Record<PulloutPageData> Describe();

} // namespace warren
