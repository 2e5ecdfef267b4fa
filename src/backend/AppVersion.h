#pragma once

#include <string_view>

namespace warren {

// The version of this build, such as "1.0.0". It is set in the top CMakeLists.txt.
std::string_view AppVersion();

// Compares number by number, so "1.9" is older than "1.10". A text that isn't a version is older than any version.
bool IsOlderVersion(std::string_view version, std::string_view other);

} // namespace warren
