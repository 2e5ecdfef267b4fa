#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordJson.h"

#include <string>
#include <string_view>

namespace warren {

// Applies a JSON merge patch (RFC 7386): merges objects member by member, and replaces everything else, including
// lists. A null removes the member.
Result<std::string> MergeJson(std::string_view json, std::string_view over);

// Returns the merge patch that turns `before` into `json`: only the members that differ, also within nested objects.
Result<std::string> ChangedJson(std::string_view json, std::string_view before);

// Returns a copy of the record, updated with the members in `json`.
template<class T> Result<T> MergeWithJson(const T& record, std::string_view json) {
    const Result<std::string> merged = MergeJson(ToJson(record), json);
    return merged ? FromJson<T>(*merged) : Failure{merged.Error()};
}

// Converts member names from snake_case to camelCase.
std::string WithCamelCaseNames(std::string_view json);

template<class T> Result<T> FromSnakeCaseJson(std::string_view json) {
    return FromJson<T>(WithCamelCaseNames(json));
}

std::string WithSnakeCaseNames(std::string_view json);

template<class T> std::string ToSnakeCaseJson(const T& record) {
    return WithSnakeCaseNames(ToJson(record));
}

// The values of a record, by member name.
template<class T> OrderedMap<JsonText> ToObjectDictionary(const T& record) {
    return *FromJson<OrderedMap<JsonText>>(ToJson(record), NoJsonLimits);
}

// Returns only the members that an update sends to the backend.
template<class T> std::string ToUpdateJson(const T& record) {
    return ToJson(record, RecordOf<T>().RemoteUpdatableProperties());
}

} // namespace warren
