#pragma once

#include <string_view>

namespace warren {

// Of this build: "1.0.0". Set where the project is declared.
std::string_view AppVersion();

} // namespace warren
