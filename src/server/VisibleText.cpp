#include "server/VisibleText.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace warren {

std::string VisibleText(std::string_view text) {
    const auto length = static_cast<int32_t>(text.size());
    std::string visible;
    for (int32_t at = 0; at < length;) {
        const int32_t begin = at;
        UChar32 letter = 0;
        U8_NEXT_OR_FFFD(text.data(), at, length, letter);
        if (!u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
            visible += text.substr(static_cast<size_t>(begin), static_cast<size_t>(at - begin));
    }
    return visible;
}

} // namespace warren
