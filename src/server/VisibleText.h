#pragma once

#include <string>
#include <string_view>

namespace warren {

// What players call themselves and their levels, without characters that show nothing: some of them reverse all text
// that follows, others make two names look alike.
std::string VisibleText(std::string_view text);

} // namespace warren
