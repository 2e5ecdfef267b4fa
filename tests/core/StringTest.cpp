/*
 * Fixes the results of the text and colour helpers with examples, many of them at the edges:
 * accented letters, emojis, unusual spaces, unreadable input. Most helpers depend on their
 * arguments alone. Those that hide folders also read the environment or the data folder setting,
 * and a test that overrides this setting has to reset it.
 */
#include "core/ColorExtensions.h"
#include "core/StringExtensions.h"
#include "engine/DataFolder.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

using namespace StringExtensions;

TEST(String, SnakeCase) {
    // A run of capitals is the delicate case: "IDs" stays one word, while "ABCDef" splits both
    // after A and before D. Digits do not start a word.
    const std::pair<const char*, const char*> cases[] = {
        {"levelId", "level_id"},   {"userIDs", "user_ids"},      {"ABCDef", "a_bc_def"},
        {"level2Id", "level2_id"}, {"Quest Name", "quest_name"}, {"ÉtéId", "été_id"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(ToSnakeCase(text), expected);
}

TEST(String, Markup) {
    EXPECT_EQ(Colored("[a]", "#ff0000"), "<color=#ff0000>[a]</color>");
    EXPECT_EQ(StripColor(Colored("[a]", "ff0000")), "[a]");
    // Text in angle brackets goes whatever it says, but a "<" that is never closed stays.
    EXPECT_EQ(StripColor("List<int> 1 < 2"), "List 1 < 2");
}

TEST(String, Truncate) {
    // The dots are not counted in the limit, so the result may be longer than 3.
    EXPECT_EQ(StringExtensions::Truncate("abcdef", 3, true), "abc...");
    EXPECT_EQ(StringExtensions::Truncate("abc", 3, true), "abc");
    EXPECT_EQ(StringExtensions::Truncate("ééé", 3, true), "ééé");
    // The limit counts UTF-16 units, not bytes: the rabbit takes two, so "a" and the rabbit need
    // 3. With a limit of 2 it is dropped entirely.
    EXPECT_EQ(StringExtensions::Truncate("a🐇b", 2, false), "a") << "a character must not be cut in half";
    EXPECT_EQ(StringExtensions::Truncate("a🐇b", 3, false), "a🐇");
}

TEST(String, LettersAndSpaces) {
    // The two helpers differ in the rest of the word: the first leaves it alone, the second makes
    // it lower case.
    EXPECT_EQ(FirstLetterToUpper("éTÉ"), "ÉTÉ");
    EXPECT_EQ(ToUpperFirstLetter("éTÉ"), "Été");
    EXPECT_EQ(TrimEmojis("a🐇b"), "ab");
    EXPECT_TRUE(ContainsWhitespace("a\u00A0b"));
    EXPECT_EQ(Remove("a-b--c", "-"), "abc");
    EXPECT_EQ(Trim("\u00A0 a b\u3000\n"), "a b");
    EXPECT_EQ(Trim(" \t"), "");
    EXPECT_EQ(HidePlayersFolders("in " + std::string(std::getenv("HOME")) + "/a"), "in ~/a");

    // This check is loose: it wants an @, a later dot with something behind it, and no space.
    const std::pair<const char*, bool> mails[] = {
        {"a@b.c", true}, {"a@b.", false}, {"ab@c.de f", false}, {"abcdef", false}, {"a@bcde", false}};
    for (const auto& [text, isValid] : mails)
        EXPECT_EQ(IsValidEmail(text), isValid) << text;
}

TEST(String, RefusesInvalidEmailAddresses) {
    for (const char* possible : {"ada@example.org", "a.b-c+d_e'f@x.co", "1.2@3.a4", "-ada-@mail--2.example.co.uk",
                                 "ada@xn--bcher-kva.xn--p1ai"})
        EXPECT_TRUE(IsPlainEmail(possible)) << possible;
    // The strict check refuses empty parts between dots, host parts that start or end with a
    // hyphen, and last parts that are a single letter or only digits. Hyphens at the ends of the
    // name before the @ are accepted above.
    for (const char* impossible :
         {".ada@example.org", "ada.@example.org", "a..da@example.org", "ada@example..org", "ada@.example.org",
          "ada@example.org.", "ada@-example.org", "ada@example-.org", "ada@mail.-example.org", "ada@example.org-",
          "ada@example.o", "ada@example.123", "ada@127.0.0.1", "ada@localhost"})
        EXPECT_FALSE(IsPlainEmail(impossible)) << impossible;
}

TEST(String, Hosts) {
    // A missing port gives the default of 80, an unreadable one gives 0. Text with several colons
    // is taken as an IPv6 address without a port.
    const std::tuple<const char*, const char*, int> cases[] = {
        {"warren", "warren", 80}, {"warren:8080", "warren", 8080}, {"warren:x", "warren", 0}, {"::1", "::1", 80}};
    for (const auto& [text, name, port] : cases) {
        EXPECT_EQ(ParseHost(text, 80).name, name);
        EXPECT_EQ(ParseHost(text, 80).port, port);
    }
}

TEST(String, Digests) {
    // The second argument is the key of an HMAC, so this is not the plain hash of the text. Both
    // digests are returned as Base64.
    EXPECT_EQ(ToSHA256("what do ya want for nothing?", "Jefe"), "W9zBRr9gdU5qBCQmCJV1x1oAPwidJzmDnexYuWTsOEM=");
    EXPECT_EQ(ToMD5(""), "1B2M2Y8AsgTpgAmY7PhCfg==");
}

TEST(String, RandomTexts) {
    Random random(42);
    Random same(42);
    std::string expected;
    // Equal seeds give equal draws, so this repeats the expected use of the generator: one
    // Next(62) per character, as an index into the alphabet.
    for (int i = 0; i < 6; ++i)
        expected += AlphaNumerics[same.Next(62)];
    EXPECT_EQ(RandomAlphaNumericString(6, random), expected);

    const std::string token = RandomAlphaNumericString(32);
    EXPECT_EQ(token.size(), 32u);
    EXPECT_EQ(token.find_first_not_of(AlphaNumerics), token.npos);
    EXPECT_NE(token, RandomAlphaNumericString(32));
}

TEST(String, LogLinesHideTheDataFolder) {
    DataFolder::Override("/home/r");
    EXPECT_EQ(ShortenPersistentDataPath("from /home/r/a to /home/r/b"), "from data://a to data://b");
    // The override is shared by the whole process and would otherwise reach later tests.
    DataFolder::Override({});
}

TEST(Color, HexTexts) {
    using namespace ColorExtensions;
    // 80 is 128 in hexadecimal. Without alpha digits the colour is opaque; the short form below
    // doubles each digit, so f becomes ff.
    EXPECT_EQ(FromHexString("#ff8000"), (Color{1, 128 / 255.0f, 0, 1}));
    EXPECT_EQ(FromHexString("f00"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(FromHexString("#FF000000"), (Color{1, 0, 0, 0}));
    for (const char* unreadable : {"", "#", "#ff00zz", "#12345"})
        EXPECT_TRUE(IsTransparent(FromHexString(unreadable))) << unreadable;
    EXPECT_EQ(ToHexString(FromHexString("9C75FF")), "9C75FF");
    // Components are limited to the range from 0 to 1 first: 2 becomes FF and -1 becomes 00. 0.5 *
    // 255 = 127.5 is rounded up to 128, which is 80.
    EXPECT_EQ(ToHexString({2, -1, 0.5f}), "FF0080");
}

} // namespace
} // namespace warren
