#pragma once

#include "engine/Event.h"

#include <string_view>

namespace warren {

// Where every line of the program ends up: standard error, and whoever listens.
namespace Console {

enum class Severity { Info, Warning, Error };

void Write(Severity severity, std::string_view line);

// Raised with each line after it was written.
Event<Severity, std::string_view>& OnLine();

} // namespace Console

} // namespace warren
