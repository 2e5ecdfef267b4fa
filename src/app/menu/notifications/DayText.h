#pragma once

#include <string_view>

namespace warren {

class Label;

namespace DayText {

// Shows a date like 2026-12-25 as "Friday, Dec 25".
void Show(std::string_view date, Label& text);

} // namespace DayText

} // namespace warren
