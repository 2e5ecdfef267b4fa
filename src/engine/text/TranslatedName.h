#pragma once

#include "engine/text/Terms.h"

#include <string>
#include <string_view>

namespace warren {

// Translates the English name of a thing in the game. Returns the name unchanged if there is no translation.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName, std::string_view language) {
    const std::string term = "Names/" + englishName;
    return terms.Has(term, language) ? terms.Get(term, language) : englishName;
}

// Translates to the player's language.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName) {
    return TranslatedName(terms, englishName, terms.language);
}

} // namespace warren
