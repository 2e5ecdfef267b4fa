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

// JSON, copies and comparisons of records. `T` is a described record, or any type that may be a member of one.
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

// Compact JSON. The keys of a record are in the order in which its Describe() lists the fields.
template<class T> std::string ToJson(const T& value) {
    std::string json;
    RecordJson::Write(json, ValueTypeOf<T>(), &value);
    return json;
}

// Writes only the named fields of the record's own class. Inherited fields are always written, and records inside it
// are complete. If `names` is empty, everything is written.
template<class T> std::string ToJson(const T& record, const std::vector<std::string_view>& names) {
    if (names.empty())
        return ToJson(record);
    std::string json;
    RecordJson::WriteOnly(json, RecordOf<T>(), &record, names);
    return json;
}

// Writes only the named fields, and the inherited ones, of each record class in the map. The key of a class is
// &RecordOf<User>(), for example.
template<class T> std::string ToJson(const T& value, const PropertyNamesByType& names) {
    std::string json;
    RecordJson::Write(json, ValueTypeOf<T>(), &value, &names);
    return json;
}

// Ignores unknown keys, and leaves fields without a key at their defaults. For a value of the wrong type, the error
// names its path: "tiles[3].objects[0].id: a text is expected".
template<class T> Result<T> FromJson(std::string_view json, const JsonLimits& limits = {}) {
    T value{};
    if (auto failure = RecordJson::ReadText(json, ValueTypeOf<T>(), &value, limits))
        return std::move(*failure);
    return value;
}

// Updates an existing record: fields that the JSON doesn't name keep their values, also in records inside it; lists are
// replaced. On failure, the fields before the faulty one are already changed.
template<class T>
[[nodiscard]] std::optional<Failure> ReadOver(const nlohmann::ordered_json& json, T& record,
                                              const Record<T>& fields = RecordOf<T>(),
                                              UnknownKeys unknown = UnknownKeys::Ignore) {
    return RecordJson::ReadOver(json, fields, &record, unknown);
}

// A deep copy made through JSON. Fields that are never written get their defaults.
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
