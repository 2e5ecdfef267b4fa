#pragma once

#include <string>
#include <string_view>

namespace warren {

// Strings are UTF-8 everywhere. But lengths, substrings and hashes that are stored or sent count UTF-16 units. Each
// invalid UTF-8 byte becomes U+FFFD.
std::u16string ToUtf16(std::string_view text);

// A surrogate without its partner becomes U+FFFD.
std::string FromUtf16(std::u16string_view units);

} // namespace warren
