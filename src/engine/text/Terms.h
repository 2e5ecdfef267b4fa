#pragma once

#include "engine/Result.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What the game says, by term and language.
class Terms {
public:
    // That of everything that doesn't choose its own.
    std::string language = "en";

    // From a file of the content.
    static Result<Terms> Load(std::string_view file = "terms.json");

    // In English where the language lacks it; a term that nobody has written down is shown as it is. Lives as long as
    // the terms, or as `term`.
    std::string_view Get(std::string_view term) const { return Get(term, language); }
    std::string_view Get(std::string_view term, std::string_view inLanguage) const;

    std::vector<std::string_view> All() const;

private:
    using Translations = std::map<std::string, std::string, std::less<>>;

    std::map<std::string, Translations, std::less<>> _texts;
};

} // namespace warren
