#include "engine/Json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <vector>

namespace warren {

namespace {

size_t AfterText(std::string_view text, size_t openingQuote) {
    size_t i = openingQuote + 1;
    while (i < text.size() && text[i] != '"')
        i += text[i] == '\\' ? 2 : 1;
    return i + 1;
}

// Checks the limits without parsing, by counting what the parser would have to do. The counts may be wrong for invalid
// JSON, but the parser refuses that anyway.
bool IsWithin(std::string_view text, const JsonLimits& limits) {
    if (text.size() > limits.bytes)
        return false;
    // Skips the counting if the text is too short to exceed a limit, or if there are no limits.
    if (text.size() < std::min({limits.values, limits.comparisons, limits.depth}))
        return true;

    size_t values = 1;
    size_t comparisons = 0;
    std::vector<size_t> membersByDepth;
    for (size_t i = 0; i < text.size(); ++i) {
        switch (text[i]) {
        case '"':
            i = AfterText(text, i) - 1;
            break;
        case '[':
        case '{':
            ++values;
            membersByDepth.push_back(0);
            break;
        case ']':
        case '}':
            if (!membersByDepth.empty())
                membersByDepth.pop_back();
            break;
        case ',':
            ++values;
            break;
        case ':':
            comparisons += membersByDepth.empty() ? 0 : membersByDepth.back()++;
            break;
        default:
            continue;
        }
        if (values > limits.values || comparisons > limits.comparisons || membersByDepth.size() > limits.depth)
            return false;
    }
    return true;
}

// Appends a finite number, with ".0" if it has no fraction.
template<class... Format> void AppendDigits(std::string& json, Format... format) {
    std::array<char, 32> buffer;
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), format...).ptr;
    const std::string_view digits(buffer.data(), static_cast<size_t>(end - buffer.data()));
    json += digits;
    if (digits.find_first_of(".e") == std::string_view::npos)
        json += ".0";
}

} // namespace

Result<nlohmann::ordered_json> ParseJson(std::string_view text, const JsonLimits& limits) {
    if (!IsWithin(text, limits))
        return Failure{"the JSON is too large or too deeply nested"};
    try {
        return nlohmann::ordered_json::parse(text);
    } catch (const nlohmann::ordered_json::parse_error& error) {
        return Failure{"no valid JSON from character " + std::to_string(error.byte) + " on"};
    } catch (const nlohmann::ordered_json::exception&) {
        return Failure{"the JSON holds a number that is out of range"};
    }
}

void AppendJsonText(std::string& json, std::string_view text) {
    const auto isPlain = [](char c) { return c >= ' ' && c < 0x7F && c != '"' && c != '\\'; };
    if (std::all_of(text.begin(), text.end(), isPlain)) {
        json += '"';
        json += text;
        json += '"';
    } else {
        json += nlohmann::ordered_json(text).dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace);
    }
}

// JSON can't represent infinity or NaN, so these are written as 0.
void AppendJsonNumber(std::string& json, float value) {
    // Parsers read a double and then round it to float. This is the only float for which that gives the wrong value if
    // only the shortest digits are written.
    constexpr float NeedsMoreDigits = 7.038531e-26f;
    if (std::abs(value) == NeedsMoreDigits)
        AppendDigits(json, value, std::chars_format::scientific, 8);
    else
        AppendDigits(json, std::isfinite(value) ? value : 0);
}

void AppendJsonNumber(std::string& json, double value) {
    AppendDigits(json, std::isfinite(value) ? value : 0);
}

} // namespace warren
