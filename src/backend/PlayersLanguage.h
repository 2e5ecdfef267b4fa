#pragma once

#include "backend/ServerContext.h"
#include "engine/text/TranslatedName.h"

#include <string>

namespace warren {

// Translates a name that the backend sends in English.
inline std::string InPlayersLanguage(const std::string& name) {
    const Terms* terms = ServerContext::Instance().terms;
    return terms ? TranslatedName(*terms, name) : name;
}

} // namespace warren
