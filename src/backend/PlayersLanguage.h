#pragma once

#include "backend/ServerContext.h"
#include "engine/text/TranslatedName.h"

#include <string>

namespace warren {

// Of what the backend names in English.
inline std::string InPlayersLanguage(const std::string& name) {
    const Terms* terms = ServerContext::Instance().terms;
    return terms ? TranslatedName(*terms, name) : name;
}

} // namespace warren
