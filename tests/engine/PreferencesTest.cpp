/*
 * Checks that preferences survive a round trip through their JSON file, and that loading and
 * saving don't lose content that couldn't be read or understood. The fixture gives each test its
 * own folder and counts console lines, so that a test can tell a quiet load from a reported
 * problem. Some tests close the writing object in an inner scope, because its destructor must have
 * saved before the file is read again.
 */
#include "engine/Preferences.h"

#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

class PreferencesTest : public testing::Test {
protected:
    std::string Stored(const std::filesystem::path& path) const {
        std::string content;
        EXPECT_FALSE(Files::Read(path, content)) << path;
        return content;
    }

    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "warren/preferences.json";
    int reports = 0;
    // Declared after the counter that the callback increments, so it is destroyed before it.
    const Subscription listening = Console::OnLine().Add([this](auto, auto) { ++reports; });
};

TEST_F(PreferencesTest, KeepsValuesAndTypes) {
    {
        Preferences preferences(file);
        preferences.SetBool("tutorial", true);
        // Needs more than a signed 32-bit integer, which ends at 2147483647.
        preferences.SetInt("asked", 4'102'444'800);
        preferences.SetFloat("volume", 0.1f);
        preferences.SetFloat("zoom", 2);
        // The byte FF can't occur in UTF-8, so it must come back as the replacement character
        // U+FFFD.
        preferences.SetString("language", "pt-BR \xFF");
        preferences.SetInt("gone", 1);
        preferences.Remove("gone");
        EXPECT_TRUE(preferences.Save());
        preferences.SetInt("late", 7);
    }
    const Preferences preferences(file);
    EXPECT_TRUE(preferences.GetBool("tutorial"));
    EXPECT_EQ(preferences.GetInt("asked"), 4'102'444'800);
    EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
    EXPECT_EQ(preferences.GetFloat("zoom"), 2.0f);
    EXPECT_EQ(preferences.GetString("language"), "pt-BR \uFFFD");
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_EQ(preferences.GetInt("late"), 7) << "the destructor must save the remaining changes";

    EXPECT_EQ(preferences.GetInt("language", 5), 5);
    // A float that happens to be whole must stay a float in the file, so reading it as an integer
    // gives the fallback.
    EXPECT_EQ(preferences.GetInt("zoom", 5), 5);
    EXPECT_EQ(preferences.GetString("missing", "en"), "en");
    EXPECT_EQ(reports, 0);
}

TEST_F(PreferencesTest, LogsAndKeepsDamagedFiles) {
    // The three kinds of damage are JSON that is cut off, valid JSON that isn't an object, and an
    // empty file.
    for (const std::string damaged : {"{\"volume\": 0.", "[1, 2]", ""}) {
        ASSERT_FALSE(Files::Write(file, damaged));
        reports = 0;
        Preferences preferences(file);
        EXPECT_EQ(reports, 1);
        preferences.SetInt("new", 1);
        EXPECT_TRUE(preferences.Save());
    }
    // Each damaged file gets its own name, so a later one doesn't replace the copy of an earlier
    // one.
    EXPECT_EQ(Stored(file.string() + ".damaged"), "{\"volume\": 0.");
    EXPECT_EQ(Stored(file.string() + ".damaged-2"), "[1, 2]");
    EXPECT_EQ(Stored(file.string() + ".damaged-3"), "");
    EXPECT_EQ(Preferences(file).GetInt("new"), 1);
}

TEST_F(PreferencesTest, NeverOverwritesAnUnreadableFile) {
    // A symbolic link to itself can't be read, even by root. But a careless Save() could replace it.
    std::filesystem::create_directories(file.parent_path());
    std::filesystem::create_symlink(file, file);
    Preferences preferences(file);
    EXPECT_EQ(reports, 1);
    preferences.SetInt("new", 1);
    EXPECT_FALSE(preferences.Save());
    EXPECT_TRUE(std::filesystem::is_symlink(file));
}

TEST_F(PreferencesTest, KeepsUnknownValuesWhenSaving) {
    ASSERT_FALSE(Files::Write(file, R"({"later": [1, {"a": null}]})"));
    {
        Preferences preferences(file);
        preferences.SetBool("on", true);
    }
    const std::string stored = Stored(file);
    EXPECT_NE(stored.find("\"later\""), std::string::npos) << stored;
    EXPECT_NE(stored.find("null"), std::string::npos) << stored;
}

} // namespace
} // namespace warren
