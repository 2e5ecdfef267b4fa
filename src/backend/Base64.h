#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace warren::Base64 {

std::string Encode(std::string_view bytes);

// Ignores white space. Empty if the text isn't valid Base64.
std::optional<std::string> Decode(std::string_view text);

} // namespace warren::Base64
