#pragma once

#include <string>
#include <string_view>

namespace warren {

// Letter by letter the same wherever it was typed: some keyboards send an accent after its letter.
std::string ComposedText(std::string_view text);

// What players call themselves and their levels, without characters that show nothing: some of them reverse all text
// that follows, others make two names look alike. It is composed, too.
std::string VisibleText(std::string_view text);

} // namespace warren
