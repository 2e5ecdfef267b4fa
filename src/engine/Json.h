#pragma once

#include "engine/Result.h"

#include <cstddef>
#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace warren {

// JSON that a record carries without knowing what is in it. Empty when there is none.
struct JsonText {
    std::string text;

    friend bool operator==(const JsonText&, const JsonText&) = default;
};

enum class TextLengths { Any, AsDescribed };

// What a text may ask of us before it is refused. JSON comes from strangers, and a short text can describe a deep or a
// slow document.
struct JsonLimits {
    size_t bytes = 32 << 20;
    size_t values = 1'000'000;
    size_t comparisons = 50'000'000; // each member of an object is compared with those before it
    size_t depth = 64;
    TextLengths texts = TextLengths::Any; // of a record's fields
};

// For what we have written ourselves.
inline constexpr JsonLimits NoJsonLimits = {SIZE_MAX, SIZE_MAX, SIZE_MAX, SIZE_MAX};

// Objects keep the order of their members; of two members with one name the later counts.
Result<nlohmann::ordered_json> ParseJson(std::string_view text, const JsonLimits& limits = {});

// Appends the text in quotes.
void AppendJsonText(std::string& json, std::string_view text);

// Appends the shortest number that reads as the same value, with a fraction or an exponent: 90.0, not 90.
void AppendJsonNumber(std::string& json, float value);
void AppendJsonNumber(std::string& json, double value);

} // namespace warren
