/*
 * Reads the table of pages at the first lookup and answers later lookups from memory. Find()
 * triggers Load(), which parses the JSON with the field list from Describe().
 */
#include "ui/pullout/PulloutPageData.h"

#include "core/Logger.h"
#include "engine/RecordJson.h"
#include "engine/Resources.h"

#include <algorithm>
#include <vector>

namespace warren {

namespace {

// A file that can't be read or parsed is logged and gives an empty list. The file isn't tried
// again, so Find() then returns null for every name.
std::vector<PulloutPageData> Load() {
    std::string json;
    if (const auto error = Resources::Read("pages.json", json)) {
        Logger::Error("PulloutPageData", "pages.json: " + error.message());
        return {};
    }
    auto pages = FromJson<std::vector<PulloutPageData>>(json);
    if (!pages) {
        Logger::Error("PulloutPageData", "pages.json: " + pages.Error());
        return {};
    }
    return std::move(*pages);
}

} // namespace

const PulloutPageData* PulloutPageData::Find(std::string_view name) {
    // Never changed after loading, which keeps the returned pointers valid. If a name occurs
    // twice, the first entry wins.
    static const std::vector<PulloutPageData> Pages = Load();
    const auto page = std::ranges::find(Pages, name, &PulloutPageData::name);
    return page == Pages.end() ? nullptr : &*page;
}

template<> Record<PulloutPageData> Describe() {
    return {{"name", &PulloutPageData::name, Field::Required},
            {"titleTerm", &PulloutPageData::titleTerm, Field::Required},
            {"pageHeaderTemplate", &PulloutPageData::pageHeaderTemplate},
            {"pageContentTemplate", &PulloutPageData::pageContentTemplate, Field::Required},
            {"reloadOnReselect", &PulloutPageData::reloadOnReselect},
            {"requiresLogin", &PulloutPageData::requiresLogin},
            {"viewEvent", &PulloutPageData::viewEvent, Field::Required}};
}

} // namespace warren
