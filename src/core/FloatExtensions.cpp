#include "core/FloatExtensions.h"

#include <charconv>

namespace warren::FloatExtensions {

std::string ToString(float value) {
    char text[64]; // the longest float has a sign, a point and 46 digits
    const auto [end, error] = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed);
    assert(error == std::errc());
    return {text, end};
}

} // namespace warren::FloatExtensions
