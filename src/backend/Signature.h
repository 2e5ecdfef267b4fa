#pragma once

#include "core/StringExtensions.h"

#include <string>
#include <string_view>

namespace warren {

// Signs the body of a request with the device token, which proves that this device sent it. `content` is the body
// before compression.
inline std::string CreateSignature(std::string_view content, std::string_view deviceToken) {
    return StringExtensions::ToSHA256(content, std::string(deviceToken).append(content));
}

} // namespace warren
