#pragma once

#include "engine/text/Terms.h"

#include <string>
#include <string_view>

namespace warren {

// Translates a name of the content, which is in English. Returns it unchanged if there is no translation.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName, std::string_view language) {
    const std::string term = "Names/" + englishName;
    return terms.Has(term, language) ? terms.Get(term, language) : englishName;
}

// Translates to the player's language.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName) {
    return TranslatedName(terms, englishName, terms.language);
}

} // namespace warren
