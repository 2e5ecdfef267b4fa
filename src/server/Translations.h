#pragma once

#include "engine/text/Terms.h"
#include "engine/text/TranslatedName.h"

#include <string>
#include <string_view>

namespace warren {

// Translates terms. Looks in the server's own texts first, then in the game's.
class Translations {
public:
    Translations(Terms serverTexts, Terms gameTexts)
        : _serverTexts(std::move(serverTexts)), _gameTexts(std::move(gameTexts)) {}

    std::string Text(std::string_view term, std::string_view language) const {
        return (_serverTexts.Has(term, "en") ? _serverTexts : _gameTexts).Get(term, language);
    }
    // Replaces "{0}" in the text by the value.
    std::string Text(std::string_view term, std::string_view language, const std::string& value) const {
        std::string text = Text(term, language);
        return text.replace(text.find("{0}"), 3, value);
    }
    // Translates a name of the content, such as that of an item or level.
    std::string Name(const std::string& englishName, std::string_view language) const {
        return TranslatedName(_gameTexts, englishName, language);
    }

private:
    Terms _serverTexts;
    Terms _gameTexts;
};

} // namespace warren
