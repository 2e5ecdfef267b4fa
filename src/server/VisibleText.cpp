#include "server/VisibleText.h"

#include <unicode/bytestream.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace warren {

std::string ComposedText(std::string_view text) {
    std::string composed;
    icu::StringByteSink<std::string> sink(&composed);
    UErrorCode error = U_ZERO_ERROR;
    const icu::Normalizer2* normalizer = icu::Normalizer2::getNFCInstance(error);
    if (U_SUCCESS(error))
        normalizer->normalizeUTF8(0, text, sink, nullptr, error);
    return U_SUCCESS(error) ? composed : std::string(text);
}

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
    return ComposedText(visible);
}

} // namespace warren
