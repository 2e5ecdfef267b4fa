#pragma once

#include <string_view>

namespace warren {

// How long to show a temporary message, in seconds. Long enough for slow readers who notice it late.
float SecondsToRead(std::string_view text);

} // namespace warren
