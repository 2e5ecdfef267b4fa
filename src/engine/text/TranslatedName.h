#pragma once

#include "engine/text/Terms.h"

#include <string>
#include <string_view>

namespace warren {

// Of what was named in English. A name that nobody has translated stays as it is.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName, std::string_view language) {
    const std::string term = "Names/" + englishName;
    return terms.Has(term, language) ? terms.Get(term, language) : englishName;
}

// In the player's language.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName) {
    return TranslatedName(terms, englishName, terms.language);
}

} // namespace warren
