#pragma once

#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

// Writes all output lines of the program to standard error, and passes them to listeners such as the log file.
namespace Console {

enum class Severity { Info, Warning, Error };

// Writes a line. Converts colour markup, `<color=#rrggbb>...</color>`, to terminal colours, so use markup only if
// ShowsColors() is true.
void Write(Severity severity, std::string_view line);

// Replaces control characters by "?", so that untrusted text can't send escape sequences to the terminal.
std::string ReplaceControlCharacters(std::string_view text);

// Lines that are less severe than this aren't printed, but listeners still get them.
void SetLeastShown(Severity severity);

// Whether standard error is a terminal with colours, and the user hasn't set NO_COLOR.
bool ShowsColors();

// Raised after each line, whether or not it was printed.
Event<Severity, std::string_view>& OnLine();

} // namespace Console

} // namespace warren
