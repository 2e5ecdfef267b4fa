#pragma once

#include "engine/Json.h"
#include "engine/Record.h"
#include "engine/Result.h"

#include <cassert>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What a description is good for. `T` is a described record or whatever may be a member of one.
namespace warren {

enum class UnknownKeys { Ignore, Refuse };

using PropertyNamesByType = std::map<const RecordFields*, std::vector<std::string_view>>;

namespace RecordJson {

void Write(std::string& json, const ValueType& type, const void* value, const PropertyNamesByType* names = nullptr);
void WriteOnly(std::string& json, const RecordFields& fields, const void* record,
               const std::vector<std::string_view>& names);
std::optional<Failure> ReadText(std::string_view json, const ValueType& type, void* value, const JsonLimits& limits);
std::optional<Failure> ReadOver(const nlohmann::ordered_json& json, const RecordFields& fields, void* record,
                                UnknownKeys unknown, TextLengths texts = TextLengths::Any);
bool AreEqual(const ValueType& type, const void* a, const void* b);
std::vector<std::string_view> Differences(const RecordFields& fields, const void* a, const void* b);

} // namespace RecordJson

// Compact JSON; keys in the order of the description.
template<class T> std::string ToJson(const T& value) {
    std::string json;
    RecordJson::Write(json, ValueTypeOf<T>(), &value);
    return json;
}

// Only the named fields of the record's own class; what it inherits and records inside it are whole. Without names all
// are written.
template<class T> std::string ToJson(const T& record, const std::vector<std::string_view>& names) {
    if (names.empty())
        return ToJson(record);
    std::string json;
    RecordJson::WriteOnly(json, RecordOf<T>(), &record, names);
    return json;
}

// Of each record class in the map (&RecordOf<User>()) only the named fields that it declares itself.
template<class T> std::string ToJson(const T& value, const PropertyNamesByType& names) {
    std::string json;
    RecordJson::Write(json, ValueTypeOf<T>(), &value, &names);
    return json;
}

// Keys that the description does not know are ignored, fields without a key keep their defaults. A value of the wrong
// kind fails with its path: "tiles[3].objects[0].id: a text is expected".
template<class T> Result<T> FromJson(std::string_view json, const JsonLimits& limits = {}) {
    T value{};
    if (auto failure = RecordJson::ReadText(json, ValueTypeOf<T>(), &value, limits))
        return std::move(*failure);
    return value;
}

// Reads settings over what the record holds: records inside it keep the fields that are not named, lists are replaced.
// After a failure the fields before the fault are already changed.
template<class T>
[[nodiscard]] std::optional<Failure> ReadOver(const nlohmann::ordered_json& json, T& record,
                                              const Record<T>& fields = RecordOf<T>(),
                                              UnknownKeys unknown = UnknownKeys::Ignore) {
    return RecordJson::ReadOver(json, fields, &record, unknown);
}

// A deep copy of what is stored of the record; what is never written starts afresh.
template<class T> T Clone(const T& record) {
    Result<T> copy = FromJson<T>(ToJson(record), NoJsonLimits);
    assert(copy);
    return std::move(*copy);
}

template<class T> bool AreFieldsEqual(const T& a, const T& b) {
    return RecordJson::AreEqual(ValueTypeOf<T>(), &a, &b);
}

// The names of the fields in which the two records differ.
template<class T> std::vector<std::string_view> DifferingFields(const T& a, const T& b) {
    return RecordJson::Differences(RecordOf<T>(), &a, &b);
}

} // namespace warren
