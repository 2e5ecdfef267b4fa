#pragma once

#include <string>

namespace warren {

// A translated string of the game.
struct LocalizationTerm {
    std::string language;
    std::string category;
    std::string key;
    std::string entry;

    // Returns "[en] Settings - MAX: Max", for example.
    std::string ToString() const { return "[" + language + "] " + category + " - " + key + ": " + entry; }
};

} // namespace warren
