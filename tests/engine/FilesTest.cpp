/*
 * Checks reading and writing of files, the names accepted for content, and the choice of the data
 * folder. File operations report an error code that is false on success, hence the many
 * EXPECT_FALSE. Real files go to temporary folders. Overrides and environment variables belong to
 * the whole process, so the tests that change them put them back at the end.
 */
#include "engine/Files.h"

#include "InProject.h"

#include "engine/DataFolder.h"
#include "engine/FullDisk.h"
#include "engine/Resources.h"
#include "engine/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <iterator>

namespace warren {
namespace {

std::string ContentOf(const std::filesystem::path& file) {
    std::string content;
    EXPECT_FALSE(Files::Read(file, content)) << file;
    return content;
}

// Counts direct entries only; the empty braces stand for the end iterator.
auto CountIn(const std::filesystem::path& folder) {
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

TEST(Files, CreatesFoldersAndReplacesFiles) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "levels/mine/1";
    // The zero character in the middle shows that the content is handled by length and not cut
    // like a C string.
    const std::string content = std::string(200'000, 'x') + '\0' + "end";
    ASSERT_FALSE(Files::Write(file, "old"));
    std::filesystem::permissions(file, std::filesystem::perms(0640));
    ASSERT_FALSE(Files::Write(file, content));
    EXPECT_EQ(ContentOf(file), content);
    // Replacing a file must keep the permissions it had, not those of a newly created one.
    EXPECT_EQ(std::filesystem::status(file).permissions(), std::filesystem::perms(0640));
    // The file itself is the only entry, so nothing used while writing was left beside it.
    EXPECT_EQ(CountIn(file.parent_path()), 1);
}

TEST(Files, AFailedWriteKeepsTheOldContent) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "level";
    ASSERT_FALSE(Files::Write(file, "hours of work"));

    std::error_code error;
    {
        // The limit is lower than the 10,000 characters to write, so writing fails part of the
        // way. It applies only within this block.
        const FullDisk full(4096);
        error = Files::Write(file, std::string(10'000, 'x'));
    }
    EXPECT_EQ(error, std::errc::file_too_large);
    EXPECT_EQ(ContentOf(file), "hours of work");

    std::filesystem::create_directory(folder.Path() / "folder");
    // A folder cannot be replaced by a file, and a file cannot serve as a folder. Both must be
    // reported as errors.
    EXPECT_TRUE(Files::Write(folder.Path() / "folder", "x"));
    EXPECT_TRUE(Files::Write(file / "below a file", "x"));
    EXPECT_EQ(CountIn(folder.Path()), 2) << "a temporary file was left behind";
}

TEST(Files, AFailedReadReturnsTheErrorAndKeepsTheContent) {
    const TemporaryFolder folder;
    std::string content = "before";
    EXPECT_EQ(Files::Read(folder.Path() / "missing", content), std::errc::no_such_file_or_directory);
    EXPECT_EQ(Files::Read(folder.Path(), content), std::errc::is_a_directory);
    EXPECT_EQ(content, "before");
}

TEST(Files, UntrustedNamesCannotLeaveTheFolder) {
    using namespace std::string_view_literals;
    // Two dots are only refused as a whole part of the path, so "a..b" is fine. Spaces and
    // accented letters are allowed.
    for (const auto name : {"a.json"sv, "themes/snow.json"sv, "Häschen im Schnee/1"sv, "a..b/c"sv})
        EXPECT_EQ(Files::PathInside("/content", name), std::filesystem::path("/content") / name) << name;

    // Refused are empty parts, parts that start with a dot, backslashes, colons and control
    // characters. "a/.." is refused too, though it would not leave the folder. The sv suffix keeps
    // the zero character in "a\0b", which a plain C string would end at.
    for (const auto name : {""sv, "."sv, ".."sv, "../a"sv, "a/../../b"sv, "a/.."sv, "/etc/passwd"sv, "a//b"sv, "a/"sv,
                            ".hidden"sv, "a/.git/config"sv, "..\\a"sv, "C:a"sv, "a\0b"sv, "a\nb"sv})
        EXPECT_FALSE(Files::PathInside("/content", name)) << name;
}

TEST(Resources, CannotBeReadFromOutsideTheContent) {
    const TemporaryFolder folder;
    ASSERT_FALSE(Files::Write(folder.Path() / "content/themes/snow.json", "{}"));
    ASSERT_FALSE(Files::Write(folder.Path() / "secret", "secret"));

    // Has to be checked before the override below replaces the default.
    EXPECT_EQ(Resources::Folder(), InProject("content"));
    Resources::Override(folder.Path() / "content");
    std::string content;
    EXPECT_FALSE(Resources::Read("themes/snow.json", content));
    EXPECT_EQ(content, "{}");
    // The file exists, so this error shows that the name is refused before anything is read.
    EXPECT_EQ(Resources::Read("../secret", content), std::errc::invalid_argument);
    EXPECT_EQ(Resources::Read("themes/fire.json", content), std::errc::no_such_file_or_directory);
    Resources::Override({});
}

TEST(DataFolder, FollowsTheDesktopStandard) {
    const char* const oldData = std::getenv("XDG_DATA_HOME");
    const char* const oldHome = std::getenv("HOME");
    // Copied because the pointers from getenv may become invalid once the variables are changed.
    // Afterwards the pointers only tell whether a variable was set.
    const std::string data = oldData ? oldData : "", home = oldHome ? oldHome : "";

    ::setenv("HOME", "/home/ada", 1);
    ::setenv("XDG_DATA_HOME", "/data", 1);
    EXPECT_EQ(DataFolder::Path(), "/data/warren");
    ::setenv("XDG_DATA_HOME", "relative", 1);
    // The XDG standard demands absolute paths, so a relative one is ignored as if it were not set.
    EXPECT_EQ(DataFolder::Path(), "/home/ada/.local/share/warren");
    ::unsetenv("XDG_DATA_HOME");
    EXPECT_EQ(DataFolder::Path(), "/home/ada/.local/share/warren");
    DataFolder::Override("/elsewhere");
    EXPECT_EQ(DataFolder::Path(), "/elsewhere");
    DataFolder::Override({});

    // The checks above use EXPECT, which does not leave the test, so this also runs after a
    // failure. XDG_DATA_HOME is unset by now and only needs restoring if it had a value.
    oldHome ? ::setenv("HOME", home.c_str(), 1) : ::unsetenv("HOME");
    if (oldData)
        ::setenv("XDG_DATA_HOME", data.c_str(), 1);
}

} // namespace
} // namespace warren
