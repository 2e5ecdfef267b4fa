#pragma once

#include "engine/Event.h"

#include <string>
#include <string_view>

namespace warren {

// Where every line of the program ends up: standard error, and whoever listens.
namespace Console {

enum class Severity { Info, Warning, Error };

// Colour markup, `<color=#rrggbb>...</color>`, becomes the colours of the terminal; write none where there aren't any.
void Write(Severity severity, std::string_view line);

// Without the control characters by which a stranger's text could make the terminal do something.
std::string ReplaceControlCharacters(std::string_view text);

// Lesser lines only reach who listens.
void SetLeastShown(Severity severity);

// A terminal reads along that has colours, and nobody has asked for none.
bool ShowsColors();

// Raised with each line after it was written.
Event<Severity, std::string_view>& OnLine();

} // namespace Console

} // namespace warren
