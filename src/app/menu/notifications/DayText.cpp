/*
 * Writes a day into a label as a translated text with weekday, month and day number.
 */
#include "app/menu/notifications/DayText.h"

#include "core/DateTimeExtensions.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/Label.h"

namespace warren::DayText {

namespace {

std::string Part(std::string_view list, unsigned index) {
    // Without a further comma, find returns npos, and npos + 1 wraps to 0, so an index past the
    // end yields the last part.
    for (; index > 0; --index)
        list.remove_prefix(list.find(',') + 1);
    return std::string(list.substr(0, list.find(',')));
}

} // namespace

void Show(std::string_view date, Label& text) {
    const auto time = DateTimeExtensions::FromISO8601String(std::string(date) + "T00:00:00Z");
    // A date that can't be parsed is shown as the first day of the clock's epoch.
    const auto days = std::chrono::floor<std::chrono::days>(time.value_or(DateTime()));
    const std::chrono::year_month_day day(days);
    const Terms& terms = MediaOf(text).terms;
    text.SetTerm("Dates/DAY");
    // c_encoding counts from Sunday as 0, so the list must start with Sunday. Months count from 1,
    // hence the subtraction below.
    text.SetParam("WEEKDAY", Part(terms.Get("Dates/WEEKDAYS"), std::chrono::weekday(days).c_encoding()));
    text.SetParam("MONTH", Part(terms.Get("Dates/MONTHS"), static_cast<unsigned>(day.month()) - 1));
    text.SetParam("DAY", std::to_string(static_cast<unsigned>(day.day())));
}

} // namespace warren::DayText
