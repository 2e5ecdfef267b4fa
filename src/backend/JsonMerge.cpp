/*
 * Parses JSON text into trees, changes the trees and writes them back as compact text. The ordered
 * JSON type keeps members in insertion order. Both renaming functions share one recursive walk,
 * and differ only in how they convert a name.
 */
#include "backend/JsonMerge.h"

#include "core/StringExtensions.h"

#include <nlohmann/json.hpp>

namespace warren {

namespace {

using Json = nlohmann::ordered_json;

Json ChangesOf(const Json& now, const Json& before) {
    Json changes = Json::object();
    for (const auto& [name, value] : now.items()) {
        const auto known = before.find(name);
        // Nested objects are compared member by member, and count as changed only if their own
        // changes aren't empty. Everything else, lists included, is taken whole:
        // {"a":1,"b":{"c":2,"d":3}} compared with {"a":1,"b":{"c":2,"d":4}} gives {"b":{"d":3}}.
        const bool areObjects = known != before.end() && value.is_object() && known->is_object();
        Json change = areObjects ? ChangesOf(value, *known) : value;
        if (areObjects ? !change.empty() : known == before.end() || *known != value)
            changes[name] = std::move(change);
    }
    return changes;
}

std::string ToCamelCase(std::string_view name) {
    std::string camel;
    for (size_t i = 0; i < name.size(); ++i) {
        // An underscore disappears only between a preceding character and a lower-case ASCII
        // letter: "grid_size" becomes "gridSize", but "_id" and "level_2" stay.
        const bool joins = name[i] == '_' && i > 0 && i + 1 < name.size() && name[i + 1] >= 'a' && name[i + 1] <= 'z';
        camel += joins ? static_cast<char>(name[++i] - 'a' + 'A') : name[i];
    }
    return camel;
}

template<class Rename> Json Renamed(const Json& json, Rename rename) {
    if (!json.is_structured())
        return json;
    Json renamed = json.is_array() ? Json::array() : Json::object();
    // If two names of an object become equal, the later value replaces the earlier one.
    for (const auto& [name, value] : json.items()) {
        if (json.is_array())
            renamed.push_back(Renamed(value, rename));
        else
            renamed[rename(name)] = Renamed(value, rename);
    }
    return renamed;
}

} // namespace

Result<std::string> MergeJson(std::string_view json, std::string_view over) {
    Result<nlohmann::ordered_json> merged = ParseJson(json, NoJsonLimits);
    const Result<nlohmann::ordered_json> patch = ParseJson(over);
    if (!merged || !patch)
        return Failure{merged ? patch.Error() : merged.Error()};
    // A merge patch that isn't an object would replace the whole document.
    if (!patch->is_object())
        return Failure{"an object is expected"};
    merged->merge_patch(*patch);
    // Replaces invalid UTF-8, for which dump() would throw by default.
    return merged->dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
}

std::string WithCamelCaseNames(std::string_view json) {
    const Result<Json> parsed = ParseJson(json);
    // Returns invalid JSON unchanged, because the caller's parser reports the error.
    return parsed ? Renamed(*parsed, ToCamelCase).dump() : std::string(json);
}

std::string WithSnakeCaseNames(std::string_view json) {
    return Renamed(*ParseJson(json, NoJsonLimits), StringExtensions::ToSnakeCase).dump();
}

Result<std::string> ChangedJson(std::string_view json, std::string_view before) {
    const Result<Json> now = ParseJson(json, NoJsonLimits);
    const Result<Json> known = ParseJson(before, NoJsonLimits);
    if (!now || !known)
        return Failure{now ? known.Error() : now.Error()};
    return ChangesOf(*now, *known).dump();
}

} // namespace warren
