#pragma once

#include "engine/Result.h"

#include <cstddef>
#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace warren {

// JSON that a record stores as text, without parsing it. Empty if there is none.
struct JsonText {
    std::string text;

    friend bool operator==(const JsonText&, const JsonText&) = default;
};

enum class TextLengths { Any, AsDescribed };

// Limits that are checked before the JSON is parsed. Untrusted JSON can be short and still very deeply nested or slow
// to parse.
struct JsonLimits {
    size_t bytes = 32 << 20;
    size_t values = 1'000'000;
    size_t comparisons = 50'000'000; // the parser compares each member's name with those before it in the object
    size_t depth = 64;
    TextLengths texts = TextLengths::Any; // whether Field::UpTo limits a record's string fields
};

// No limits, for JSON that the program has written itself.
inline constexpr JsonLimits NoJsonLimits = {SIZE_MAX, SIZE_MAX, SIZE_MAX, SIZE_MAX};

// Objects keep the order of their members. If two members have the same name, the later one counts.
Result<nlohmann::ordered_json> ParseJson(std::string_view text, const JsonLimits& limits = {});

// Appends the text as a JSON string, with quotes and escapes.
void AppendJsonText(std::string& json, std::string_view text);

// Appends the shortest number that parses to the same value, always with a fraction or an exponent: 90.0, not 90.
void AppendJsonNumber(std::string& json, float value);
void AppendJsonNumber(std::string& json, double value);

} // namespace warren
