#pragma once

#include "engine/Result.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The game's texts, by term and language. Each area of the game has its own file in `content/terms`.
class Terms {
public:
    // The player's language, used unless a function is given another one.
    std::string language = "en";

    // Loads all files of `content/terms`. If two of them define the same term, the first in alphabetical order counts.
    static Result<Terms> Load();
    // Loads the terms of a single content file.
    static Result<Terms> Load(std::string_view file);

    // Falls back to English. For an unknown term, returns its last part in readable form: "Store/BUY_ALL" becomes "Buy
    // all".
    std::string Get(std::string_view term) const { return Get(term, language); }
    std::string Get(std::string_view term, std::string_view inLanguage) const;

    bool Has(std::string_view term, std::string_view inLanguage) const { return Find(term, inLanguage) != nullptr; }
    std::vector<std::string_view> All() const;

private:
    using Translations = std::map<std::string, std::string, std::less<>>;

    const std::string* Find(std::string_view term, std::string_view inLanguage) const;

    std::map<std::string, Translations, std::less<>> _texts;
};

} // namespace warren
