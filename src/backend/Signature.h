#pragma once

#include "core/StringExtensions.h"

#include <string>
#include <string_view>

namespace warren {

// Proves that a request's body comes from the device that owns the token. Made of the text before it is compressed.
inline std::string CreateSignature(std::string_view content, std::string_view deviceToken) {
    return StringExtensions::ToSHA256(content, std::string(deviceToken).append(content));
}

} // namespace warren
