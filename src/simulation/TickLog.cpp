#include "simulation/TickLog.h"

#include "core/Logger.h"
#include "core/StringExtensions.h"

#include <string>

namespace warren {

void TickLog::Write(int gameplayTick, std::string_view writer, std::string_view message) {
    static int lastTick = 0;
    static bool isOther = false;
    if (gameplayTick != lastTick)
        isOther = !isOther;
    lastTick = gameplayTick;
    std::string tick = std::to_string(gameplayTick);
    if (!Logger::GetSettings().stripColor)
        tick = StringExtensions::Colored(tick, isOther ? "ABCBFF" : "FFFFFF");
    Logger::Info(tick, StringExtensions::Bracketed(writer) + " " + std::string(message));
}

} // namespace warren
