#pragma once

#include "core/LogEntries.h"
#include "core/TypeName.h"
#include "engine/Event.h"

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The program's log. Each line has a level, a tag for its origin, and a message:
//   info: [Benchmark] [0] Load level in 0.512s
// Classes should use LogInfo and similar functions below, which set the tag to the name of the class.
namespace Logger {

struct Settings {
    // Removes colour markup. Turn this off for consoles that support it.
    bool stripColor = true;

    // Encrypts a line before it is written, if `enableEncryption` is set. `decrypt` must throw if it fails.
    using Cipher = std::function<std::string(std::string_view text, std::string_view passPhrase)>;
    bool enableEncryption = false;
    std::string passPhrase;
    Cipher encrypt;
    Cipher decrypt;
};

Settings& GetSettings();

void Info(std::string_view tag, std::string_view message);
void Warn(std::string_view tag, std::string_view message);
void Error(std::string_view tag, std::string_view message);
void Exception(std::string_view tag, const std::exception& exception, std::string_view message);

// Writes to the console only, not to crash reports.
void Debug(std::string_view tag, std::string_view message);

// The last lines of the console since the logger was first used, from oldest to newest. Hides the names of the player's
// folders, because the log may be sent to others.
std::vector<LogEntry> GetPopulatedLogEntries();

// Decrypts log lines. Those that can't be decrypted are returned unchanged.
std::string DecryptLogMessage(std::string_view text);

// Events for a crash reporter: log lines, and exceptions that the game has handled.
Event<std::string_view>& OnCrashReportLine();
Event<const std::exception&>& OnCrashReportException();

} // namespace Logger

template<class T> void LogInfo(const T& writer, std::string_view message) {
    Logger::Info(TypeName(writer), message);
}

// Does nothing, because the debug messages of classes are switched off.
template<class T> void LogDebug(const T&, std::string_view) {}

template<class T> void LogWarning(const T& writer, std::string_view message) {
    Logger::Warn(TypeName(writer), message);
}

template<class T> void LogError(const T& writer, std::string_view message) {
    Logger::Error(TypeName(writer), message);
}

template<class T> void LogException(const T& writer, const std::exception& exception, std::string_view message) {
    Logger::Exception(TypeName(writer), exception, message);
}

} // namespace warren
