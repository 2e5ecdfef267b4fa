#pragma once

#include <string_view>

namespace warren {

// Of this build: "1.0.0". Set where the project is declared.
std::string_view AppVersion();

// "1.9" is older than "1.10". What is no version is older than any.
bool IsOlderVersion(std::string_view version, std::string_view other);

} // namespace warren
