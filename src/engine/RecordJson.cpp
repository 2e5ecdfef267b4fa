#include "engine/RecordJson.h"

#include "engine/StableMath.h"

#include <algorithm>
#include <cassert>
#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>
#include <utility>

namespace warren::RecordJson {

namespace {

using Kind = ValueType::Kind;
using Json = nlohmann::ordered_json;

const void* Member(const Field& field, const void* record) {
    return static_cast<const char*>(record) + field.offset;
}
void* Member(const Field& field, void* record) {
    return static_cast<char*>(record) + field.offset;
}

template<class T> const T& As(const void* value) {
    return *static_cast<const T*>(value);
}
template<class T> T& As(void* value) {
    return *static_cast<T*>(value);
}

// Integers of every size and sign go through 64 bits.
int64_t LoadInteger(const ValueType& type, const void* value) {
    switch (type.integerSize) {
    case 1:
        return type.isSigned ? As<int8_t>(value) : As<uint8_t>(value);
    case 2:
        return type.isSigned ? As<int16_t>(value) : As<uint16_t>(value);
    case 4:
        return type.isSigned ? As<int32_t>(value) : static_cast<int64_t>(As<uint32_t>(value));
    default:
        return As<int64_t>(value);
    }
}

bool StoreInteger(const ValueType& type, void* value, int64_t number) {
    const int bits = type.integerSize * 8 - (type.isSigned ? 1 : 0);
    const int64_t max = bits >= 63 ? std::numeric_limits<int64_t>::max() : (int64_t(1) << bits) - 1;
    const int64_t min = type.isSigned ? -max - 1 : 0;
    if (number < min || number > max)
        return false;
    switch (type.integerSize) {
    case 1:
        As<uint8_t>(value) = static_cast<uint8_t>(number);
        break;
    case 2:
        As<uint16_t>(value) = static_cast<uint16_t>(number);
        break;
    case 4:
        As<uint32_t>(value) = static_cast<uint32_t>(number);
        break;
    default:
        As<int64_t>(value) = number;
        break;
    }
    return true;
}

// Nothing is there, so that nothing is written.
bool IsAbsent(const ValueType& type, const void* value) {
    switch (type.kind) {
    case Kind::Text:
        return As<std::string>(value).empty();
    case Kind::Json:
        return As<JsonText>(value).text.empty();
    case Kind::Maybe:
        return type.elements.count(value) == 0;
    default:
        return false;
    }
}

// Something is there, but it says no more than its absence would.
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
        return type.elements.count(value) == 0 || IsEmpty(type.elements.type(), type.elements.at(value, 0));
    case Kind::List:
    case Kind::Map:
        return type.elements.count(value) == 0;
    default:
        return IsAbsent(type, value);
    }
}

bool IsWritten(const Field& field, const void* record) {
    if (field.options & Field::ReadOnly)
        return false;
    if (field.condition && !field.condition(static_cast<const char*>(record) + field.conditionOffset))
        return false;
    const void* value = Member(field, record);
    return !(field.options & Field::OmitEmpty ? IsEmpty : IsAbsent)(field.type(), value);
}

template<class Test> void WriteRecord(std::string& json, const RecordFields& fields, const void* record, Test test) {
    json += '{';
    bool isFirst = true;
    for (const Field& field : fields.Fields()) {
        if (!test(field) || !IsWritten(field, record))
            continue;
        json += isFirst ? "\"" : ",\"";
        json += field.name;
        json += "\":";
        Write(json, field.type(), Member(field, record));
        isFirst = false;
    }
    json += '}';
}

// The way from the document's root to a value, spelled out only for an error.
struct Path {
    const Path* parent = nullptr;
    std::string_view key = {};
    size_t index = 0;

    std::string Text() const {
        if (!parent)
            return {};
        const std::string before = parent->Text();
        if (key.data() == nullptr)
            return before + '[' + std::to_string(index) + ']';
        return (before.empty() ? before : before + '.') + std::string(key);
    }
};

[[noreturn]] void Fail(const Path& path, std::string_view problem) {
    const std::string place = path.Text();
    throw Failure{(place.empty() ? place : place + ": ") + std::string(problem)};
}

class Reader {
public:
    Reader(UnknownKeys unknown, bool isOver) : _refusesUnknown(unknown == UnknownKeys::Refuse), _isOver(isOver) {}

    void Read(const Json& json, const ValueType& type, void* value, unsigned options, const Path& path) const {
        switch (type.kind) {
        case Kind::Bool:
            if (!json.is_boolean())
                Fail(path, "true or false is expected");
            As<bool>(value) = json.get<bool>();
            break;
        case Kind::Integer:
            if (!StoreInteger(type, value, Integer(json, type, options, path)))
                Fail(path, "the number is out of range");
            break;
        case Kind::Float:
            As<float>(value) = Number<float>(json, path);
            break;
        case Kind::Double:
            As<double>(value) = Number<double>(json, path);
            break;
        case Kind::Text:
            if (json.is_null())
                As<std::string>(value).clear();
            else if (const auto* text = json.get_ptr<const std::string*>())
                As<std::string>(value) = *text;
            else
                Fail(path, "a text is expected");
            break;
        case Kind::Json:
            As<JsonText>(value).text =
                json.is_null() ? std::string() : json.dump(-1, ' ', false, Json::error_handler_t::replace);
            break;
        case Kind::Record:
            if (!json.is_null())
                ReadRecord(json, type.record(), value, path);
            break;
        case Kind::Maybe:
            if (json.is_null() && !(options & Field::Rounded))
                type.elements.clear(value);
            else
                Read(json, type.elements.type(), type.elements.append(value, {}), options, path);
            break;
        case Kind::List:
        case Kind::Map:
            ReadElements(json, type, value, path);
            break;
        }
    }

    void ReadRecord(const Json& json, const RecordFields& fields, void* record, const Path& path) const {
        if (!json.is_object())
            Fail(path, "an object is expected");

        const std::vector<Field>& all = fields.Fields();
        assert(all.size() <= 64);
        uint64_t found = 0;
        size_t expected = 0;
        for (const auto& [key, member] : json.get_ref<const Json::object_t&>()) {
            const size_t i = Find(all, key, expected);
            if (i == all.size()) {
                if (_refusesUnknown)
                    Fail({&path, key}, "there is no such setting");
                continue;
            }
            const bool isMissing = member.is_null() && (all[i].options & Field::Required);
            if (!isMissing)
                found |= uint64_t(1) << i;
            Read(member, all[i].type(), Member(all[i], record), all[i].options, {&path, all[i].name});
            expected = i + 1;
        }

        if (_isOver)
            return;
        for (size_t i = 0; i < all.size(); ++i) {
            if (all[i].options & Field::Required && !(found >> i & 1))
                Fail({&path, all[i].name}, "is missing");
        }
    }

private:
    // Most files name the fields in the order of the description.
    static size_t Find(const std::vector<Field>& fields, const std::string& key, size_t expected) {
        if (expected < fields.size() && key == fields[expected].name)
            return expected;
        const auto hasKey = [&key](const Field& field) { return key == field.name; };
        return static_cast<size_t>(std::find_if(fields.begin(), fields.end(), hasKey) - fields.begin());
    }

    void ReadElements(const Json& json, const ValueType& type, void* value, const Path& path) const {
        type.elements.clear(value);
        if (json.is_null())
            return;

        const ValueType& elementType = type.elements.type();
        if (type.kind == Kind::Map) {
            if (!json.is_object())
                Fail(path, "an object is expected");
            for (const auto& [key, element] : json.get_ref<const Json::object_t&>()) {
                if (!IsLeftOut(element, elementType))
                    Read(element, elementType, type.elements.append(value, key), 0, {&path, key});
            }
        } else {
            if (!json.is_array())
                Fail(path, "a list is expected");
            for (size_t i = 0; i < json.size(); ++i) {
                if (!IsLeftOut(json[i], elementType))
                    Read(json[i], elementType, type.elements.append(value, {}), 0, {&path, {}, i});
            }
        }
    }

    // So that nobody who walks a list meets a null pointer.
    static bool IsLeftOut(const Json& element, const ValueType& type) {
        return element.is_null() && type.kind == Kind::Maybe;
    }

    static int64_t Integer(const Json& json, const ValueType& type, unsigned options, const Path& path) {
        if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(std::numeric_limits<int64_t>::max()))
            Fail(path, "the number is out of range");
        if (json.is_number_integer())
            return json.get<int64_t>();

        const auto* text = json.get_ptr<const std::string*>();
        if (text && !type.names.empty()) {
            for (const EnumName& entry : type.names) {
                if (entry.name == *text)
                    return entry.value;
            }
            Fail(path, "the name \"" + *text + "\" is unknown");
        }
        if (text && options & Field::Rounded) {
            int64_t number = 0;
            const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), number);
            if (error == std::errc() && end == text->data() + text->size())
                return number;
        }
        if (json.is_number_float() && options & Field::Rounded) {
            const double rounded = StableMath::RoundHalfToEven(json.get<double>());
            if (std::abs(rounded) > 1e18)
                Fail(path, "the number is out of range");
            return static_cast<int64_t>(rounded);
        }
        Fail(path, "a whole number is expected");
    }

    template<class T> static T Number(const Json& json, const Path& path) {
        if (!json.is_number())
            Fail(path, "a number is expected");
        const T number = static_cast<T>(json.get<double>());
        if (!std::isfinite(number))
            Fail(path, "the number is out of range");
        return number;
    }

    bool _refusesUnknown;
    bool _isOver;
};

} // namespace

void Write(std::string& json, const ValueType& type, const void* value) {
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
        json += As<JsonText>(value).text.empty() ? "null" : As<JsonText>(value).text;
        break;
    case Kind::Record:
        WriteRecord(json, type.record(), value, [](const Field&) { return true; });
        break;
    case Kind::Maybe:
        if (type.elements.count(value) == 0)
            json += "null";
        else
            Write(json, type.elements.type(), type.elements.at(value, 0));
        break;
    case Kind::List:
    case Kind::Map: {
        const bool isMap = type.kind == Kind::Map;
        const ValueType& elementType = type.elements.type();
        const size_t count = type.elements.count(value);
        json += isMap ? '{' : '[';
        bool isFirst = true;
        for (size_t i = 0; i < count; ++i) {
            const void* element = type.elements.at(value, i);
            if (elementType.kind == Kind::Maybe && IsAbsent(elementType, element))
                continue;
            if (!std::exchange(isFirst, false))
                json += ',';
            if (isMap) {
                AppendJsonText(json, type.elements.keyAt(value, i));
                json += ':';
            }
            Write(json, elementType, element);
        }
        json += isMap ? '}' : ']';
        break;
    }
    }
}

void WriteOnly(std::string& json, const RecordFields& fields, const void* record,
               const std::vector<std::string_view>& names) {
    WriteRecord(json, fields, record, [&names](const Field& field) {
        return field.options & Field::Inherited || std::find(names.begin(), names.end(), field.name) != names.end();
    });
}

std::optional<Failure> ReadText(std::string_view text, const ValueType& type, void* value, const JsonLimits& limits) {
    const Result<Json> json = ParseJson(text, limits);
    if (!json)
        return Failure{json.Error()};
    try {
        Reader(UnknownKeys::Ignore, false).Read(*json, type, value, 0, {});
        return {};
    } catch (Failure& failure) {
        return std::move(failure);
    }
}

std::optional<Failure> ReadOver(const Json& json, const RecordFields& fields, void* record, UnknownKeys unknown) {
    try {
        Reader(unknown, true).ReadRecord(json, fields, record, {});
        return {};
    } catch (Failure& failure) {
        return std::move(failure);
    }
}

bool AreEqual(const ValueType& type, const void* a, const void* b) {
    switch (type.kind) {
    case Kind::Bool:
        return As<bool>(a) == As<bool>(b);
    case Kind::Integer:
        return LoadInteger(type, a) == LoadInteger(type, b);
    case Kind::Float:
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
        if (count != type.elements.count(b))
            return false;
        for (size_t i = 0; i < count; ++i) {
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
