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

// The one log of the program. A line names its level, who writes it, and what happened:
//   info: [Benchmark] [0] Load level in 0.512s
// Classes log through LogInfo and its siblings below, which fill in the tag.
namespace Logger {

struct Settings {
    // Consoles that understand colour markup may switch this off.
    bool stripColor = true;

    // Lines are encrypted with the pass phrase before they are written. Decrypting throws when it fails.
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

// Stays on the console: a crash report does not get it.
void Debug(std::string_view tag, std::string_view message);

// The last lines of the console, whoever wrote them since the first use of the logger; oldest first. They are for
// others, so they don't name the player's folders.
std::vector<LogEntry> GetPopulatedLogEntries();

// The plain text of encrypted lines; what cannot be decrypted stays as it is.
std::string DecryptLogMessage(std::string_view text);

// A crash reporter listens here: for the lines that led to a crash, and for errors that the game survived.
Event<std::string_view>& OnCrashReportLine();
Event<const std::exception&>& OnCrashReportException();

} // namespace Logger

template<class T> void LogInfo(const T& writer, std::string_view message) {
    Logger::Info(TypeName(writer), message);
}

// Does nothing, so that it costs nothing.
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
