/*
 * Writes values as compact JSON, guided by their type descriptions. Write picks the form for a
 * kind and hands records to WriteRecord and lists and maps to WriteElements, which call Write
 * again for what they hold. All of them append to one string. A field must pass two filters: the
 * caller's test, which may go by its name, and IsWritten, which looks at its options and its
 * value.
 */
#include "engine/RecordJson.h"

#include "engine/RecordValues.h"

#include <algorithm>
#include <utility>

namespace warren::RecordJson {

namespace {

// Whether the value is an empty optional, pointer or string, which is never written.
bool IsAbsent(const ValueType& type, const void* value) {
    switch (type.kind) {
    case Kind::Text:
        return As<std::string>(value).empty();
    case Kind::Json:
        return As<JsonText>(value).text.empty();
    case Kind::Maybe:
        return type.elements.count(value) == 0;
    // Lists and maps are never absent, so an empty list is still written as [] unless its field
    // has OmitEmpty.
    default:
        return false;
    }
}

// Whether the value equals its default, so that Field::OmitEmpty leaves it out.
bool IsEmpty(const ValueType& type, const void* value) {
    switch (type.kind) {
    case Kind::Bool:
        return !As<bool>(value);
    case Kind::Integer:
        return LoadInteger(type, value) == 0;
    case Kind::Float:
        return As<float>(value) == 0;
    case Kind::Double:
        return As<double>(value) == 0;
    case Kind::Maybe:
        // Looks inside the optional too: one that holds 0 counts as empty, just like one without a
        // value.
        return type.elements.count(value) == 0 || IsEmpty(type.elements.type(), type.elements.at(value, 0));
    case Kind::List:
    case Kind::Map:
        return type.elements.count(value) == 0;
    // A record ends up here and is never empty, even if all its fields have their defaults.
    default:
        return IsAbsent(type, value);
    }
}

bool IsWritten(const Field& field, const void* record) {
    if (field.options & Field::ReadOnly)
        return false;
    // The condition doesn't get the record itself but the address conditionOffset bytes into it.
    if (field.condition && !field.condition(static_cast<const char*>(record) + field.conditionOffset))
        return false;
    const void* value = Member(field, record);
    return !(field.options & Field::OmitEmpty ? IsEmpty : IsAbsent)(field.type(), value);
}

bool IsNamed(const Field& field, const std::vector<std::string_view>& names) {
    return field.options & Field::Inherited || std::ranges::find(names, field.name) != names.end();
}

template<class Test>
void WriteRecord(std::string& json, const RecordFields& fields, const void* record, const PropertyNamesByType* names,
                 Test test) {
    json += '{';
    bool isFirst = true;
    for (const Field& field : fields.Fields()) {
        if (!test(field) || !IsWritten(field, record))
            continue;
        json += isFirst ? "\"" : ",\"";
        // The name isn't escaped, so a field's name must not contain quotes or other characters
        // that JSON escapes.
        json += field.name;
        json += "\":";
        Write(json, field.type(), Member(field, record), names);
        // Changes only after a field is written, so skipped fields leave no stray comma: if the
        // first of three is skipped, the result is {"b":1,"c":2}.
        isFirst = false;
    }
    json += '}';
}

// Writes a list or a map.
void WriteElements(std::string& json, const ValueType& type, const void* value, const PropertyNamesByType* names) {
    const bool isMap = type.kind == Kind::Map;
    const ValueType& elementType = type.elements.type();
    const size_t count = type.elements.count(value);
    json += isMap ? '{' : '[';
    bool isFirst = true;
    for (size_t i = 0; i < count; ++i) {
        const void* element = type.elements.at(value, i);
        // Null elements are dropped, so a list of three pointers with a null in the middle is
        // written with two elements.
        if (elementType.kind == Kind::Maybe && IsAbsent(elementType, element))
            continue;
        if (!std::exchange(isFirst, false))
            json += ',';
        if (isMap) {
            AppendJsonText(json, type.elements.keyAt(value, i));
            json += ':';
        }
        Write(json, elementType, element, names);
    }
    json += isMap ? '}' : ']';
}

} // namespace

void Write(std::string& json, const ValueType& type, const void* value, const PropertyNamesByType* names) {
    switch (type.kind) {
    case Kind::Bool:
        json += As<bool>(value) ? "true" : "false";
        break;
    case Kind::Integer:
        json += std::to_string(LoadInteger(type, value));
        break;
    case Kind::Float:
        AppendJsonNumber(json, As<float>(value));
        break;
    case Kind::Double:
        AppendJsonNumber(json, As<double>(value));
        break;
    case Kind::Text:
        AppendJsonText(json, As<std::string>(value));
        break;
    case Kind::Json:
        // The text is inserted as it is and must be valid JSON itself. An empty one becomes null,
        // for example in a list, where something has to stand between the commas.
        json += As<JsonText>(value).text.empty() ? "null" : As<JsonText>(value).text;
        break;
    case Kind::Record:
        WriteRecord(json, type.record(), value, names, [&](const Field& field) {
            // A class that isn't in the map is written in full. The default iterator is never
            // compared, because !names is tested first.
            const auto own = names ? names->find(&type.record()) : PropertyNamesByType::const_iterator();
            return !names || own == names->end() || IsNamed(field, own->second);
        });
        break;
    case Kind::Maybe:
        if (type.elements.count(value) == 0)
            json += "null";
        else
            Write(json, type.elements.type(), type.elements.at(value, 0), names);
        break;
    case Kind::List:
    case Kind::Map:
        WriteElements(json, type, value, names);
        break;
    }
}

void WriteOnly(std::string& json, const RecordFields& fields, const void* record,
               const std::vector<std::string_view>& names) {
    // Nested values get no map of names, so the list restricts the outermost record only.
    WriteRecord(json, fields, record, nullptr, [&names](const Field& field) { return IsNamed(field, names); });
}

} // namespace warren::RecordJson
