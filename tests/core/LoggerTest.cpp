/*
 * Sends lines through the logger and compares what arrives at its outputs: the console, the crash
 * report, standard error and the stored entries. The settings are global, and the tests change
 * them to switch colours and encryption. The fixture therefore resets them after each test and
 * collects the console and crash report lines through subscriptions. Benchmarks are tested here
 * too because their results are log lines.
 */
#include "core/Logger.h"
#include "core/Benchmark.h"
#include "engine/Console.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace warren {
namespace {

class LoggerTest : public testing::Test {
protected:
    ~LoggerTest() override { Logger::GetSettings() = {}; }

    // The callbacks below write into these lists, so the lists are declared first: members are
    // destroyed in reverse order, and the subscriptions go before them.
    std::vector<std::string> console;
    std::vector<std::string> crashReport;

private:
    Subscription _console =
        Console::OnLine().Add([this](Console::Severity, std::string_view line) { console.emplace_back(line); });
    Subscription _crashReport =
        Logger::OnCrashReportLine().Add([this](std::string_view line) { crashReport.emplace_back(line); });
};

template<class T> struct Pool {
    // The virtual destructor makes the type polymorphic, so that a GoatPool can be recognised
    // through a reference to its base.
    virtual ~Pool() = default;
};
struct GoatPool : Pool<std::string> {};

TEST_F(LoggerTest, LinesNameTheirClass) {
    const GoatPool goats;
    const Pool<std::string>& pool = goats;
    LogWarning(pool, "empty");
    Logger::Debug("Pool", "quiet");
    Logger::GetSettings().stripColor = false;
    LogError(Pool<std::string>(), "gone");

    EXPECT_EQ(console, (std::vector<std::string>{
                           "warn: [GoatPool] empty",
                           "debug: [Pool] quiet",
                           "error: <color=#f44242>[Pool]</color> gone",
                       }));
    // The debug line is left out of the crash report, and colour tags are removed there even when
    // the console keeps them.
    EXPECT_EQ(crashReport, (std::vector<std::string>{"warn: [GoatPool] empty", "error: [Pool] gone"}));
}

// A player could give an object a name that clears the screen, renames the window or sends input to the terminal.
TEST_F(LoggerTest, ReplacesControlCharactersInUntrustedText) {
    testing::internal::CaptureStderr();
    // The literal is split because "6" would otherwise be read as part of the hexadecimal escape.
    // The bytes c2 9b are one control character in UTF-8 and become a single question mark, while
    // letters outside ASCII remain.
    Logger::Info("Level", "a crate \x1b[2J\x1b]0;mine\a \xc2\x9b"
                          "6n \x7f, ÄÖ 兎");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "info: [Level] a crate ?[2J?]0;mine? ?6n ?, ÄÖ 兎\n");
}

TEST_F(LoggerTest, ExceptionsReachTheCrashReporter) {
    std::string reported;
    const Subscription subscription =
        Logger::OnCrashReportException().Add([&](const std::exception& exception) { reported = exception.what(); });
    Logger::Exception("Pool", std::runtime_error("burst"), "");
    // An empty message still leaves its line break before the text of the exception.
    EXPECT_EQ(console.at(0), "error: [Pool] \nburst");
    EXPECT_EQ(reported, "burst");
}

TEST_F(LoggerTest, EncryptedLinesCanBeDecrypted) {
    Logger::Settings& settings = Logger::GetSettings();
    settings.enableEncryption = true;
    Logger::Info("Pool", "secret");
    EXPECT_EQ(console.at(0).find("secret"), std::string::npos) << "without a cipher, the text must not be logged";

    settings.passPhrase = "key";
    settings.encrypt = [](std::string_view text, std::string_view passPhrase) {
        return std::string(passPhrase) + std::string(text.rbegin(), text.rend());
    };
    settings.decrypt = [](std::string_view text, std::string_view passPhrase) {
        if (!text.starts_with(passPhrase))
            throw std::runtime_error(" (not ours)");
        text.remove_prefix(passPhrase.size());
        return std::string(text.rbegin(), text.rend());
    };
    Logger::Info("Pool", "secret");
    EXPECT_EQ(console.at(1), "keyterces ]looP[ :ofni");

    // Must come before decrypting, because the warning about the plain line goes through the
    // logger as well and is compared as readable text.
    settings.enableEncryption = false;
    // The "info: " in front of an encrypted line is removed before the cipher sees it, as the text
    // has to start with the pass phrase. A line that cannot be decrypted is returned unchanged.
    EXPECT_EQ(Logger::DecryptLogMessage("info: " + console.at(1) + "\ninfo: plain\n"),
              "info: [Pool] secret\ninfo: plain\n");
    EXPECT_EQ(console.at(2), "warn: [Logger] Could not decrypt line: info: plain (not ours)");
}

TEST_F(LoggerTest, RecordsTheConsole) {
    Logger::Info("Pool", "first use");
    // Bypasses the logger, yet must be its newest entry.
    Console::Write(Console::Severity::Error, "from elsewhere");
    EXPECT_EQ(Logger::GetPopulatedLogEntries().back().message, "from elsewhere");
}

TEST(LogEntries, KeepsTheLastMessages) {
    LogEntries entries;
    EXPECT_TRUE(entries.GetPopulated().empty());

    const DateTime time = std::chrono::sys_days(std::chrono::year(2024) / 3 / 5);
    entries.Add("gone", time);
    entries.Add(std::string(600, 'x'), time);
    // Together with the two entries above this makes 501, one more than is kept, so "gone" is
    // dropped and the long message becomes the oldest.
    for (int i = 0; i < 499; ++i)
        entries.Add(std::to_string(i), time);

    const std::vector<LogEntry> populated = entries.GetPopulated();
    ASSERT_EQ(populated.size(), 500u);
    EXPECT_EQ(populated.front().message, std::string(500, 'x') + "...");
    EXPECT_EQ(populated.front().timestamp, "2024-03-05T00:00:00Z");
    EXPECT_EQ(populated.back().message, "498");
}

TEST_F(LoggerTest, BenchmarksNest) {
    Logger::GetSettings().stripColor = false;
    // A function that throws logs no time, and it must give back its nesting level, or "outer"
    // would not be at level 0 below.
    EXPECT_THROW(Benchmark::Time("failed", [] { throw std::runtime_error("no"); }), std::runtime_error);
    Benchmark::Time("outer", [] { Benchmark::Time("inner", [] {}); });

    // The inner benchmark ends first and so is logged first.
    ASSERT_EQ(console.size(), 2u);
    EXPECT_NE(console[0].find("[Benchmark]</color> <color=#7593ff>[1] inner in 0"), std::string::npos) << console[0];
    EXPECT_NE(console[1].find("<color=#9c75ff>[0] outer in 0"), std::string::npos) << console[1];
}

} // namespace
} // namespace warren
