#include "engine/text/Terms.h"

#include "engine/Resources.h"

#include <nlohmann/json.hpp>

namespace warren {

Result<Terms> Terms::Load(std::string_view file) {
    std::string json;
    if (const std::error_code error = Resources::Read(file, json))
        return Failure{std::string(file) + ": " + error.message()};
    Terms terms;
    try {
        terms._texts = nlohmann::json::parse(json).get<decltype(terms._texts)>();
    } catch (const nlohmann::json::exception& exception) {
        return Failure{std::string(file) + ": " + exception.what()};
    }
    return terms;
}

std::string_view Terms::Get(std::string_view term, std::string_view inLanguage) const {
    const auto found = _texts.find(term);
    if (found == _texts.end())
        return term;
    for (const std::string_view each : {inLanguage, std::string_view("en")}) {
        if (const auto text = found->second.find(each); text != found->second.end())
            return text->second;
    }
    return term;
}

std::vector<std::string_view> Terms::All() const {
    std::vector<std::string_view> terms;
    for (const auto& [term, translations] : _texts)
        terms.push_back(term);
    return terms;
}

} // namespace warren
