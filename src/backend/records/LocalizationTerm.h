#pragma once

#include <string>

namespace warren {

// One text of the game in one language.
struct LocalizationTerm {
    std::string language;
    std::string category;
    std::string key;
    std::string entry;

    // [en] Settings - MAX: Max
    std::string ToString() const { return "[" + language + "] " + category + " - " + key + ": " + entry; }
};

} // namespace warren
