#pragma once

#include "core/TypeName.h"

#include <exception>
#include <string_view>

namespace warren {

namespace TickLog {

void Write(int gameplayTick, std::string_view writer, std::string_view message);

void WriteException(int gameplayTick, std::string_view writer, const std::exception& exception,
                    std::string_view message);

} // namespace TickLog

// Writes a line with the current tick to the log. Where the console supports colours, the
// colour changes with each tick:
//   info: [412] [GameplayManager] OnRoundStart
template<class T> void TickLogInfo(int gameplayTick, const T& writer, std::string_view message) {
    TickLog::Write(gameplayTick, TypeName(writer), message);
}

template<class T>
void TickLogException(int gameplayTick, const T& writer, const std::exception& exception, std::string_view message) {
    TickLog::WriteException(gameplayTick, TypeName(writer), exception, message);
}

} // namespace warren
