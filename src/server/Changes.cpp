#include "server/Changes.h"

#include "engine/RecordJson.h"
#include "server/HttpMessages.h"

#include <nlohmann/json.hpp>

namespace warren {

void ReadChanges(const JsonText& changes, const RecordFields& fields, void* record) {
    const Result<nlohmann::ordered_json> json = ParseJson(changes.text, UntrustedJsonLimits);
    if (!json || RecordJson::ReadOver(*json, fields, record, UnknownKeys::Ignore, UntrustedJsonLimits.texts))
        throw Refusal{400, "Errors/BAD_REQUEST"};
}

std::string OnlyNamed(const JsonText& changes, const std::vector<std::string_view>& names) {
    const Result<nlohmann::ordered_json> json = ParseJson(changes.text);
    if (!json || !json->is_object())
        throw Refusal{400, "Errors/BAD_REQUEST"};
    auto named = nlohmann::ordered_json::object();
    for (const std::string_view name : names) {
        if (const auto value = json->find(name); value != json->end())
            named[std::string(name)] = *value;
    }
    return named.dump();
}

} // namespace warren
