#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace warren::Base64 {

std::string Encode(std::string_view bytes);

// White space is ignored. None for anything that is no Base64.
std::optional<std::string> Decode(std::string_view text);

} // namespace warren::Base64
