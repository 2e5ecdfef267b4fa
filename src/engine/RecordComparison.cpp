/*
 * Compares two values of the same described type, kind by kind. AreEqual hands a nested record to
 * Differences, which calls AreEqual for each field, so the two recurse through the whole tree.
 * Both pointers must lead to values of the type that is passed along.
 */
#include "engine/RecordJson.h"
#include "engine/RecordValues.h"

namespace warren::RecordJson {

bool AreEqual(const ValueType& type, const void* a, const void* b) {
    switch (type.kind) {
    case Kind::Bool:
        return As<bool>(a) == As<bool>(b);
    case Kind::Integer:
        return LoadInteger(type, a) == LoadInteger(type, b);
    case Kind::Float:
        // A NaN is unequal even to itself, so a record that holds one differs from itself.
        return As<float>(a) == As<float>(b);
    case Kind::Double:
        return As<double>(a) == As<double>(b);
    case Kind::Text:
        return As<std::string>(a) == As<std::string>(b);
    case Kind::Json:
        return As<JsonText>(a) == As<JsonText>(b);
    case Kind::Record:
        return Differences(type.record(), a, b).empty();
    case Kind::Maybe:
    case Kind::List:
    case Kind::Map: {
        const size_t count = type.elements.count(a);
        // The counts must match first, because the loop uses the same index on both sides.
        if (count != type.elements.count(b))
            return false;
        for (size_t i = 0; i < count; ++i) {
            // Entries are paired by position, keys before values.
            if (type.kind == Kind::Map && type.elements.keyAt(a, i) != type.elements.keyAt(b, i))
                return false;
            if (!AreEqual(type.elements.type(), type.elements.at(a, i), type.elements.at(b, i)))
                return false;
        }
        return true;
    }
    }
    return false;
}

std::vector<std::string_view> Differences(const RecordFields& fields, const void* a, const void* b) {
    std::vector<std::string_view> names;
    for (const Field& field : fields.Fields()) {
        if (!AreEqual(field.type(), Member(field, a), Member(field, b)))
            names.emplace_back(field.name);
    }
    return names;
}

} // namespace warren::RecordJson
