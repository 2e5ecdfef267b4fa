#pragma once

#include "engine/OrderedMap.h"
#include "engine/RecordJson.h"

#include <string>
#include <string_view>

namespace warren {

// The JSON with that of the other text laid over it: objects member by member, while everything else is replaced, lists
// included, so that a server may echo a list without doubling it. A null takes the member away.
Result<std::string> MergeJson(std::string_view json, std::string_view over);

// The members that differ from those of the other text, to be laid over it: of an object only those that do in it.
Result<std::string> ChangedJson(std::string_view json, std::string_view before);

// A new record: what is stored of this one, with an answer laid over it.
template<class T> Result<T> MergeWithJson(const T& record, std::string_view json) {
    const Result<std::string> merged = MergeJson(ToJson(record), json);
    return merged ? FromJson<T>(*merged) : Failure{merged.Error()};
}

// Of JSON whose names are written like_this.
std::string WithCamelCaseNames(std::string_view json);

template<class T> Result<T> FromSnakeCaseJson(std::string_view json) {
    return FromJson<T>(WithCamelCaseNames(json));
}

std::string WithSnakeCaseNames(std::string_view json);

template<class T> std::string ToSnakeCaseJson(const T& record) {
    return WithSnakeCaseNames(ToJson(record));
}

// The values of a record by the names of its members.
template<class T> OrderedMap<JsonText> ToObjectDictionary(const T& record) {
    return *FromJson<OrderedMap<JsonText>>(ToJson(record), NoJsonLimits);
}

// What a partial update sends.
template<class T> std::string ToUpdateJson(const T& record) {
    return ToJson(record, RecordOf<T>().RemoteUpdatableProperties());
}

} // namespace warren
