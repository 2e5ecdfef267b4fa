#pragma once

#include <string_view>

namespace warren {

// How long a text that passes stays, so that also a slow reader who was looking elsewhere has read it.
float SecondsToRead(std::string_view text);

} // namespace warren
