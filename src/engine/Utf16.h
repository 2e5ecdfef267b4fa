#pragma once

#include <string>
#include <string_view>

namespace warren {

// Text is UTF-8 everywhere; lengths, cuts and hashes that reach stored files or other devices count UTF-16 units.
// Bytes that are not valid UTF-8 read as U+FFFD, one for each byte.
std::u16string ToUtf16(std::string_view text);

// A surrogate without its partner becomes U+FFFD.
std::string FromUtf16(std::u16string_view units);

} // namespace warren
