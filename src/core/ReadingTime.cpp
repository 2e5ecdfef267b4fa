#include "core/ReadingTime.h"

#include "engine/Utf16.h"
#include "engine/text/Markup.h"

#include <algorithm>

namespace warren {

// A Chinese, Japanese or Korean character counts as two letters, because it takes longer to read.
float SecondsToRead(std::string_view text) {
    constexpr char16_t FirstEastAsian = 0x2E80;
    constexpr float MinSeconds = 3;
    constexpr float SecondsToNotice = 2;
    constexpr float LettersPerSecond = 11;
    float letters = 0;
    for (const char16_t unit : ToUtf16(Markup::Parse(text).text))
        letters += unit < FirstEastAsian ? 1.f : 2.f;
    return std::max(MinSeconds, SecondsToNotice + letters / LettersPerSecond);
}

} // namespace warren
