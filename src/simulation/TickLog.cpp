/*
 * Puts the tick, the writer in brackets and the message together and passes them to the Logger.
 */
#include "simulation/TickLog.h"

#include "core/Logger.h"
#include "core/StringExtensions.h"

#include <string>
#include <utility>

namespace warren {

namespace {

std::string TagOf(int gameplayTick) {
    // Shared by all writers, so that neighbouring lines of one tick have the same colour whoever
    // writes them.
    static int lastTick = 0;
    static bool isOther = false;
    // Stores the new tick and compares the previous one with it. After a line of tick 6, lines of
    // ticks 7, 7 and 8 switch the colour at the first 7 and at the 8.
    if (std::exchange(lastTick, gameplayTick) != gameplayTick)
        isOther = !isOther;
    std::string tick = std::to_string(gameplayTick);
    return Logger::GetSettings().stripColor ? tick : StringExtensions::Colored(tick, isOther ? "ABCBFF" : "FFFFFF");
}

std::string Line(std::string_view writer, std::string_view message) {
    return StringExtensions::Bracketed(writer) + " " + std::string(message);
}

} // namespace

void TickLog::Write(int gameplayTick, std::string_view writer, std::string_view message) {
    Logger::Info(TagOf(gameplayTick), Line(writer, message));
}

void TickLog::WriteException(int gameplayTick, std::string_view writer, const std::exception& exception,
                             std::string_view message) {
    Logger::Exception(TagOf(gameplayTick), exception, Line(writer, message));
}

} // namespace warren
