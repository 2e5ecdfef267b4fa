#pragma once

#include "engine/Result.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What the game says, by term and language. Each area of the game has a file of its own in `content/terms`.
class Terms {
public:
    // That of everything that doesn't choose its own.
    std::string language = "en";

    // Of all areas. Of a term that two of them have, the first in alphabetical order counts.
    static Result<Terms> Load();
    // From one file of the content.
    static Result<Terms> Load(std::string_view file);

    // In English where the language lacks it. A term that nobody has written down shows its last word: "Store/BUY_ALL"
    // reads "Buy all".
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
