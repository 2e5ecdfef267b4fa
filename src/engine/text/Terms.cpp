/*
 * Loads translations from JSON files into one map, from term to language to text. Get tries the
 * requested language, then English, and at last makes a label from the term itself, so it has a
 * result for unknown terms too. The pointers from Find and the views from All refer to the map's
 * entries and must not outlive them.
 */
#include "engine/text/Terms.h"

#include "engine/Resources.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace warren {

namespace {

bool IsCapital(char letter) {
    return letter >= 'A' && letter <= 'Z';
}

std::string Readable(std::string_view term) {
    // Without a slash, rfind returns npos, and adding 1 wraps to 0, which keeps the whole term.
    std::string words(term.substr(term.rfind('/') + 1));
    std::ranges::replace(words, '_', ' ');
    // A single lowercase letter keeps the capitals as they are: "Buy_ALL" becomes "Buy ALL".
    const bool isWritten = std::ranges::any_of(words, [](char letter) { return letter >= 'a' && letter <= 'z'; });
    for (size_t i = 1; i < words.size() && !isWritten; ++i) {
        if (IsCapital(words[i]))
            words[i] = static_cast<char>(words[i] - 'A' + 'a');
    }
    return words;
}

} // namespace

Result<Terms> Terms::Load() {
    Terms all;
    for (const std::string& file : Resources::List("terms", ".json")) {
        Result<Terms> area = Load(file);
        if (!area)
            return area;
        // merge skips terms that exist already, with all their translations. Languages of one term
        // are therefore not combined across files.
        all._texts.merge(area->_texts);
    }
    return all;
}

Result<Terms> Terms::Load(std::string_view file) {
    std::string json;
    if (const std::error_code error = Resources::Read(file, json))
        return Failure{std::string(file) + ": " + error.message()};
    Terms terms;
    try {
        // Both invalid JSON and values of another shape than term, language and text throw, and
        // become a Failure below.
        terms._texts = nlohmann::json::parse(json).get<decltype(terms._texts)>();
    } catch (const nlohmann::json::exception& exception) {
        return Failure{std::string(file) + ": " + exception.what()};
    }
    return terms;
}

const std::string* Terms::Find(std::string_view term, std::string_view inLanguage) const {
    const auto found = _texts.find(term);
    if (found == _texts.end())
        return nullptr;
    const auto text = found->second.find(inLanguage);
    return text == found->second.end() ? nullptr : &text->second;
}

std::string Terms::Get(std::string_view term, std::string_view inLanguage) const {
    // An empty translation counts as found and doesn't fall back to English.
    for (const std::string_view each : {inLanguage, std::string_view("en")}) {
        if (const std::string* text = Find(term, each))
            return *text;
    }
    return Readable(term);
}

std::vector<std::string_view> Terms::All() const {
    std::vector<std::string_view> terms;
    for (const auto& [term, translations] : _texts)
        terms.push_back(term);
    return terms;
}

} // namespace warren
