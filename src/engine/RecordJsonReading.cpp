/*
 * Fills values in memory from JSON, guided by their type descriptions. ReadText parses a text and
 * reads a value of any kind, while ReadOver updates a record from JSON that is already parsed.
 * Both use a Reader, whose methods recurse through records, lists and maps and pass a Path along
 * for error messages. Fail throws the first problem as a Failure, and the two entry points turn it
 * into their return value. Whatever was stored before the problem stays stored.
 */
#include "engine/RecordJson.h"
#include "engine/RecordValues.h"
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

using Json = nlohmann::ordered_json;

// Integers in JSON may have 53 bits at most, because many parsers read numbers as doubles, which are exact up to that
// size. This also leaves headroom for arithmetic.
constexpr int MostBits = 53;

// Returns false and leaves the value unchanged if the number doesn't fit.
bool StoreInteger(const ValueType& type, void* value, int64_t number) {
    // A signed type of 1 byte gets 7 bits, so -128 to 127. An unsigned one of 4 bytes gets 32
    // bits, so 0 to 4294967295. A signed one of 8 bytes would get 63 bits and is cut to 53, so its
    // maximum is 9007199254740991.
    const int bits = std::min(type.integerSize * 8 - (type.isSigned ? 1 : 0), MostBits);
    const int64_t max = (int64_t(1) << bits) - 1;
    const int64_t min = type.isSigned ? -max - 1 : 0;
    if (number < min || number > max)
        return false;
    // The unsigned types serve signed members as well, because the cast keeps the low bits: -1 is
    // stored as 0xFF, which a signed byte reads as -1 again.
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

// The path from the document's root to a value. It becomes text only for an error message.
struct Path {
    // Null only in the root. Each path points to one in a calling function, so it is valid only
    // while that call runs.
    const Path* parent = nullptr;
    std::string_view key = {};
    size_t index = 0;

    std::string Text() const {
        if (!parent)
            return {};
        const std::string before = parent->Text();
        // Null data marks a list index. An empty key from the JSON has non-null data, so it still
        // counts as a key.
        if (key.data() == nullptr)
            return before + '[' + std::to_string(index) + ']';
        return (before.empty() ? before : before + '.') + std::string(key);
    }
};

[[noreturn]] void Fail(const Path& path, std::string_view problem) {
    const std::string place = path.Text();
    throw Failure{(place.empty() ? place : place + ": ") + std::string(problem)};
}

// The options for the outermost value, which belongs to no field.
constexpr unsigned AnyLength = Field::Length;

// Holds only settings and no progress, so its methods are const and recurse freely. The caller
// must pass a pointer to a value of exactly the type that is described.
class Reader {
public:
    Reader(UnknownKeys unknown, TextLengths texts, bool isOver)
        : _refusesUnknown(unknown == UnknownKeys::Refuse), _boundsTexts(texts == TextLengths::AsDescribed),
          _isOver(isOver) {}

    void Read(const Json& json, const ValueType& type, void* value, unsigned options, const Path& path) const {
        switch (type.kind) {
        case Kind::Bool:
            if (!json.is_boolean())
                Fail(path, "true or false is expected");
            As<bool>(value) = json.get<bool>();
            break;
        case Kind::Integer:
            // Integer only yields a 64-bit number; whether it fits the member is decided here.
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
            // A null clears a text, whereas booleans and numbers refuse it.
            if (json.is_null())
                As<std::string>(value).clear();
            else if (const auto* text = json.get_ptr<const std::string*>())
                As<std::string>(value) = *text;
            else
                Fail(path, "a text is expected");
            CheckLength(As<std::string>(value), options, path);
            break;
        case Kind::Json:
            // The JSON is written anew in compact form, so the spacing of the source is lost.
            // Replacing invalid UTF-8 matters, because dump would otherwise throw an exception
            // that the entry points don't catch.
            As<JsonText>(value).text =
                json.is_null() ? std::string() : json.dump(-1, ' ', false, Json::error_handler_t::replace);
            CheckLength(As<JsonText>(value).text, options, path);
            break;
        case Kind::Record:
            // A null leaves the record as it is, without a check for required fields.
            if (!json.is_null())
                ReadRecord(json, type.record(), value, path);
            break;
        case Kind::Maybe:
            // With Rounded, a null doesn't mean "no value" but goes on to the element type, where
            // an integer refuses it.
            if (json.is_null() && !(options & Field::Rounded))
                type.elements.clear(value);
            else
                Read(json, type.elements.type(), type.elements.append(value, {}), options, path);
            break;
        case Kind::List:
        case Kind::Map:
            // Elements inherit only the length bits, so Rounded has no effect inside a list or
            // map.
            ReadElements(json, type, value, options & Field::Length, path);
            break;
        }
    }

    void ReadRecord(const Json& json, const RecordFields& fields, void* record, const Path& path) const {
        if (!json.is_object())
            Fail(path, "an object is expected");

        const std::vector<Field>& all = fields.Fields();
        // Each field needs its own bit in `found`.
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
            // A null doesn't count as found: a required text that is null is cleared here and
            // reported as missing after the loop.
            const bool isMissing = member.is_null() && (all[i].options & Field::Required);
            if (!isMissing)
                found |= uint64_t(1) << i;
            Read(member, all[i].type(), Member(all[i], record), all[i].options, {&path, all[i].name});
            expected = i + 1;
        }

        // An update may name just a few fields. The same goes for the records inside it, as they
        // are read by the same Reader.
        if (_isOver)
            return;
        for (size_t i = 0; i < all.size(); ++i) {
            if (all[i].options & Field::Required && !(found >> i & 1))
                Fail({&path, all[i].name}, "is missing");
        }
    }

private:
    // Tries the expected field first, since most files list the fields in the order of the description.
    static size_t Find(const std::vector<Field>& fields, const std::string& key, size_t expected) {
        // Keys in the described order take one comparison each. An unknown key doesn't move the
        // expected position, so the next known key can still match at once. The result is
        // fields.size() if there is no such field.
        if (expected < fields.size() && key == fields[expected].name)
            return expected;
        const auto hasKey = [&key](const Field& field) { return key == field.name; };
        return static_cast<size_t>(std::find_if(fields.begin(), fields.end(), hasKey) - fields.begin());
    }

    void CheckLength(const std::string& text, unsigned options, const Path& path) const {
        if (_boundsTexts && text.size() > Field::MostBytes(options))
            Fail(path, "the text is too long");
    }

    void ReadElements(const Json& json, const ValueType& type, void* value, unsigned options, const Path& path) const {
        constexpr size_t LongestKey = 100;
        // Comes before the test for null, so a null empties the list, and new elements never mix
        // with old ones.
        type.elements.clear(value);
        if (json.is_null())
            return;

        const ValueType& elementType = type.elements.type();
        if (type.kind == Kind::Map) {
            if (!json.is_object())
                Fail(path, "an object is expected");
            for (const auto& [key, element] : json.get_ref<const Json::object_t&>()) {
                if (_boundsTexts && key.size() > LongestKey)
                    Fail(path, "a key is too long");
                if (!IsLeftOut(element, elementType))
                    Read(element, elementType, type.elements.append(value, key), options, {&path, key});
            }
        } else {
            if (!json.is_array())
                Fail(path, "a list is expected");
            // The path shows the position in the JSON, which can differ from the one in the list:
            // after a skipped null at [0], the element at [1] is stored first.
            for (size_t i = 0; i < json.size(); ++i) {
                if (!IsLeftOut(json[i], elementType))
                    Read(json[i], elementType, type.elements.append(value, {}), options, {&path, {}, i});
            }
        }
    }

    // Whether the element is a null in a list or map of pointers. Such nulls are skipped, so that code that iterates
    // over the pointers never finds a null.
    static bool IsLeftOut(const Json& element, const ValueType& type) {
        return element.is_null() && type.kind == Kind::Maybe;
    }

    static int64_t Integer(const Json& json, const ValueType& type, unsigned options, const Path& path) {
        // Must come before the conversion below, since a number above the maximum of int64_t would
        // turn negative there.
        if (json.is_number_unsigned() && json.get<uint64_t>() > uint64_t(std::numeric_limits<int64_t>::max()))
            Fail(path, "the number is out of range");
        // Applies to enums as well: a number is accepted without a look at the names.
        if (json.is_number_integer())
            return json.get<int64_t>();

        const auto* text = json.get_ptr<const std::string*>();
        // A type with names takes a text only as a name, so a text of digits fails here even with
        // Rounded.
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
            // The whole text must be used up, so "12a" is refused although it starts with a
            // number.
            if (error == std::errc() && end == text->data() + text->size())
                return number;
        }
        if (json.is_number_float() && options & Field::Rounded) {
            const double rounded = StableMath::RoundHalfToEven(json.get<double>());
            // Converting a double outside the range of int64_t is undefined behaviour. The limit
            // of 1e18 stays well below the maximum of about 9.22e18.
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
        // Catches numbers that fit a double but not a float: 1e39 becomes infinite as a float.
        if (!std::isfinite(number))
            Fail(path, "the number is out of range");
        return number;
    }

    bool _refusesUnknown;
    bool _boundsTexts;
    bool _isOver;
};

} // namespace

std::optional<Failure> ReadText(std::string_view text, const ValueType& type, void* value, const JsonLimits& limits) {
    const Result<Json> json = ParseJson(text, limits);
    if (!json)
        return Failure{json.Error()};
    try {
        Reader(UnknownKeys::Ignore, limits.texts, false).Read(*json, type, value, AnyLength, {});
        return {};
    } catch (Failure& failure) {
        return std::move(failure);
    }
}

std::optional<Failure> ReadOver(const Json& json, const RecordFields& fields, void* record, UnknownKeys unknown,
                                TextLengths texts) {
    try {
        // Starts with ReadRecord instead of Read, so a null is refused as no object rather than
        // ignored.
        Reader(unknown, texts, true).ReadRecord(json, fields, record, {});
        return {};
    } catch (Failure& failure) {
        return std::move(failure);
    }
}

} // namespace warren::RecordJson
