#pragma once

#include <string>
#include <string_view>

namespace warren {

// Normalises the text (NFC), so that it is the same wherever it was typed: some keyboards send an accent as a character
// of its own.
std::string ComposedText(std::string_view text);

// Removes invisible characters from the name of a player or level: some reverse all text that follows, others make two
// names look alike. Also normalises it.
std::string VisibleText(std::string_view text);

} // namespace warren
