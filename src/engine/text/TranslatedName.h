#pragma once

#include "engine/text/Terms.h"

#include <string>

namespace warren {

// Of what was named in English, in the player's language. A name that nobody has translated stays as it is.
inline std::string TranslatedName(const Terms& terms, const std::string& englishName) {
    const std::string term = "Names/" + englishName;
    return terms.Has(term, terms.language) ? terms.Get(term) : englishName;
}

} // namespace warren
