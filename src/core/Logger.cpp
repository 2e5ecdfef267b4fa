/*
 * Formats log lines, writes them to the console and passes them to crash report listeners. The
 * recorder doesn't take lines from these functions but from the console's event, so it has to
 * exist before the first write. Settings are read anew for each line, so changes apply from the
 * next one on. Debug takes the same path to the console but skips the crash report event.
 */
#include "core/Logger.h"

#include "core/StringExtensions.h"
#include "engine/Console.h"

namespace warren::Logger {

namespace {

struct Level {
    std::string_view word;
    std::string_view color;
    Console::Severity severity;
};

constexpr Level DebugLevel = {"debug", "ffffff", Console::Severity::Info};
constexpr Level InfoLevel = {"info", "ffffff", Console::Severity::Info};
constexpr Level WarnLevel = {"warn", "f4df42", Console::Severity::Warning};
constexpr Level ErrorLevel = {"error", "f44242", Console::Severity::Error};

// The callback captures `this`, so a Recorder must not be copied or moved. The subscription comes
// after the entries because its callback uses them: members are constructed in order and destroyed
// in reverse.
struct Recorder {
    LogEntries entries;
    Subscription subscription = Console::OnLine().Add([this](Console::Severity, std::string_view line) {
        // With stripColor set, FormattedLog has already removed the markup, so a copy is enough.
        const std::string plain = GetSettings().stripColor ? std::string(line) : StringExtensions::StripColor(line);
        entries.Add(plain, std::chrono::system_clock::now());
    });
};

LogEntries& Recorded() {
    static Recorder recorder;
    return recorder.entries;
}

std::string FormattedLog(const Level& level, std::string_view tag, std::string_view message, bool stripColor) {
    const std::string bracketed = StringExtensions::Bracketed(tag);
    std::string line(level.word);
    line += ": ";
    line += stripColor ? bracketed : StringExtensions::Colored(bracketed, level.color);
    line += " ";
    line += message;

    // If there is no cipher, drops the message instead of writing it unencrypted.
    const Settings& settings = GetSettings();
    // The cipher replaces the whole line, including level and tag.
    if (settings.enableEncryption)
        line = settings.encrypt ? settings.encrypt(line, settings.passPhrase) : "(encrypted log without a cipher)";
    return stripColor ? StringExtensions::StripColor(line) : line;
}

void WriteToConsole(const Level& level, std::string_view tag, std::string_view message) {
    // Creates the recorder on the first call. Without this, the first line would be written before
    // anything subscribes.
    Recorded();
    Console::Write(level.severity, FormattedLog(level, tag, message, GetSettings().stripColor));
}

void Write(const Level& level, std::string_view tag, std::string_view message) {
    WriteToConsole(level, tag, message);
    // Formats a second time because reports never contain colour, whatever the settings say. The
    // check saves this work, and another run of the cipher, when nobody listens.
    if (OnCrashReportLine().HasListeners())
        OnCrashReportLine().Raise(FormattedLog(level, tag, message, true));
}

std::string DecryptLine(std::string_view line) {
    std::string cipherText(line);
    for (const Level& level : {InfoLevel, WarnLevel, ErrorLevel, DebugLevel})
        cipherText = StringExtensions::Remove(cipherText, std::string(level.word) + ": ");
    try {
        // If no decrypt function is set, the empty std::function throws std::bad_function_call,
        // which is caught below like a failed decryption.
        return GetSettings().decrypt(cipherText, GetSettings().passPhrase);
    } catch (const std::exception& exception) {
        Warn("Logger", "Could not decrypt line: " + std::string(line) + exception.what());
        return std::string(line);
    }
}

} // namespace

Settings& GetSettings() {
    static Settings settings;
    return settings;
}

void Info(std::string_view tag, std::string_view message) {
    Write(InfoLevel, tag, message);
}

void Warn(std::string_view tag, std::string_view message) {
    Write(WarnLevel, tag, message);
}

void Error(std::string_view tag, std::string_view message) {
    Write(ErrorLevel, tag, message);
}

void Exception(std::string_view tag, const std::exception& exception, std::string_view message) {
    Error(tag, std::string(message) + "\n" + exception.what());
    // Comes after the error line, so that listeners have the message before the exception.
    OnCrashReportException().Raise(exception);
}

void Debug(std::string_view tag, std::string_view message) {
    WriteToConsole(DebugLevel, tag, message);
}

std::vector<LogEntry> GetPopulatedLogEntries() {
    std::vector<LogEntry> entries = Recorded().GetPopulated();
    // Changes copies only; the recorded entries keep the full folder names.
    for (LogEntry& entry : entries)
        entry.message = StringExtensions::HidePlayersFolders(entry.message);
    return entries;
}

std::string DecryptLogMessage(std::string_view text) {
    std::string plain;
    // The comparison includes the end of the text, so "a\n" yields two lines, the second one
    // empty, and keeps its line break.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find('\n', start), text.size());
        if (start > 0)
            plain += '\n';
        plain += DecryptLine(text.substr(start, end - start));
        start = end + 1;
    }
    return plain;
}

Event<std::string_view>& OnCrashReportLine() {
    static Event<std::string_view> event;
    return event;
}

Event<const std::exception&>& OnCrashReportException() {
    static Event<const std::exception&> event;
    return event;
}

} // namespace warren::Logger
