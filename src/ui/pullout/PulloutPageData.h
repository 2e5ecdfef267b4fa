#pragma once

#include "engine/RecordFwd.h"

#include <string>
#include <string_view>

namespace warren {

// A page of the menu, from `content/pages.json`.
struct PulloutPageData {
    std::string name;
    std::string titleTerm;
    std::string pageHeaderTemplate; // may be empty
    std::string pageContentTemplate;
    bool reloadOnReselect = false; // selecting the current page again reloads it
    bool requiresLogin = true;
    std::string viewEvent; // name of the analytics event when a player opens the page

    // Returns the page with this name, or null if there is none. The object exists as long as the program.
    static const PulloutPageData* Find(std::string_view name);
};

template<> Record<PulloutPageData> Describe();

} // namespace warren
