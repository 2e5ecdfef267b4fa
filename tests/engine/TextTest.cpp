/*
 * Follows text from markup and line breaking to the glyphs that end up in a DrawList. Text asks
 * Fonts for glyphs, and Fonts keeps them as sprites in the texture pages of a SpriteCache. Most
 * tests set a text and compare its lines or count the drawn entries. The larger ones fill the
 * pages until glyphs are removed, and make sure that redrawing an unchanged text allocates
 * nothing.
 */
#include "engine/text/Text.h"
#include "AllocationCount.h"
#include "engine/Utf16.h"
#include "engine/graphics/SpriteExtensions.h"
#include "engine/text/Fonts.h"
#include "engine/text/Markup.h"
#include "engine/text/Terms.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

constexpr std::string_view Languages[] = {"en", "zh", "nl", "fr", "de", "id", "it", "ja",
                                          "ko", "pt", "ru", "es", "sv", "th", "tr", "hi"};

struct TextTest : testing::Test {
    // The order of these members matters: fonts refers to sprites, and text refers to fonts, so
    // each must be constructed after the one it uses.
    SpriteCache sprites;
    Fonts fonts{sprites};
    Text text{fonts};

    // Joins the lines with a bar, so that an empty line shows up as two bars in a row.
    std::string Lines() const {
        std::string lines;
        for (int i = 0; i < text.LineCount(); ++i)
            lines += std::string(i > 0 ? "|" : "") + std::string(text.Line(i));
        return lines;
    }
};

TEST_F(TextTest, FontsCoverAllTranslations) {
    const Result<Terms> terms = Terms::Load();
    ASSERT_TRUE(terms) << terms.Error();
    ASSERT_FALSE(terms->All().empty());
    for (const std::string_view term : terms->All()) {
        for (const std::string_view language : Languages) {
            const std::string translation = terms->Get(term, language);
            for (const char16_t letter : ToUtf16(translation)) {
                const Font* font = fonts.FontOf(letter, true, language);
                ASSERT_TRUE(font);
                // A line feed only ends a line and needs no glyph.
                EXPECT_TRUE(letter == '\n' || font->Has(letter)) << translation << " in " << language;
            }
        }
    }
}

TEST_F(TextTest, BreaksLinesByTheRulesOfTheLanguage) {
    struct Case {
        const char* language;
        const char* text;
        // The unit is wider than most Latin letters: a width of 6 holds the nine characters of
        // "the quick".
        float width; // in characters
        const char* lines;
    };
    // Width 0 sets no limit, so that text breaks just at its line feeds and loses the space before
    // one. In the first Japanese case, eight characters would fit, but the full stop must not
    // begin a line, so the whole last word moves down.
    const Case cases[] = {
        {"en", "the quick rabbit", 6, "the quick|rabbit"},
        {"en", "one\ntwo \n\nthree", 0, "one|two||three"},
        {"th", "กระต่ายกระโดดข้ามหลุม", 5, "กระต่าย|กระโดดข้าม|หลุม"},
        {"ja", "うさぎが穴をとぶ。", 8.2f, "うさぎが穴を|とぶ。"},
        {"ja", "読めたものはすべて残しました。", 10.5f, "読めたものはすべて|残しました。"},
        {"ko", "토끼가 구멍을 뛰어넘어요", 5.2f, "토끼가|구멍을|뛰어넘어요"},
        {"zh", "兔子跳过了洞。", 4.2f, "兔子跳过|了洞。"},
    };
    for (const Case& each : cases) {
        text.Set(each.text, {.width = each.width, .align = TextAlign::Left, .language = each.language});
        EXPECT_EQ(Lines(), each.lines);
    }
}

TEST_F(TextTest, BalancesCentredLines) {
    text.Set("the quick rabbit hops", {.width = 11});
    // The break is chosen to give lines of similar length, here 9 and 11 characters, instead of
    // leaving a short word alone at the end.
    EXPECT_EQ(Lines(), "the quick|rabbit hops");
}

TEST_F(TextTest, ParsesTags) {
    const Markup markup = Markup::Parse("a <b>b<color=#FF0000>c</color></b> 1<2 <size=x>");
    // A lone "<" and a tag that cannot be parsed stay in the text as they are.
    EXPECT_EQ(markup.text, "a bc 1<2 <size=x>");
    // A closing tag restores the style around it, so the fourth span, although empty, equals the
    // second.
    const MarkupStyle expected[] = {
        {}, {{}, true, 1}, {Color{1, 0, 0, 1}, true, 1}, {{}, true, 1}, {},
    };
    ASSERT_EQ(markup.spans.size(), std::size(expected));
    for (size_t i = 0; i < std::size(expected); ++i)
        EXPECT_EQ(markup.spans[i].style, expected[i]) << i;

    // Tags must not work in plain text, such as a player's name.
    text.Set("<b>x</b>", {});
    EXPECT_EQ(Lines(), "<b>x</b>");
}

// Encodes consecutive code points from U+4E00 as UTF-8 by hand. The pattern of three bytes fits
// U+0800 to U+FFFF; U+4E00 itself becomes E4 B8 80.
std::string ChineseLetters(int first, int count) {
    std::string letters;
    for (int letter = 0x4E00 + first; letter < 0x4E00 + first + count; ++letter) {
        letters += static_cast<char>(0xE0 | letter >> 12);
        letters += static_cast<char>(0x80 | (letter >> 6 & 0x3F));
        letters += static_cast<char>(0x80 | (letter & 0x3F));
    }
    return letters;
}

TEST_F(TextTest, LimitsCombiningMarks) {
    const auto drawn = [this](const std::string& written) {
        text.Set(written, {});
        DrawList list;
        text.Draw(list, {}, {}, 20);
        return list.Entries().size();
    };
    std::string tower = "x";
    for (int i = 0; i < 31; ++i)
        tower += i % 2 == 0 ? "\u0301" : "\u0302";
    // Of the 31 marks, three are drawn with their letter. The rest are dropped, so a tower of
    // marks cannot cover other lines.
    EXPECT_EQ(drawn(tower), 4u);
    EXPECT_EQ(drawn("\u0e01\u0e37\u0e48"), 3u) << "a Thai letter must keep its vowel and tone marks";
}

TEST_F(TextTest, DrawsMoreCharactersThanTexturePagesHold) {
    constexpr int Count = 1000;
    constexpr float Sizes[] = {14, 18, 24, 32, 40, 56};
    const std::string firstLetters = ChineseLetters(0, Count);
    std::vector<Text> texts;
    for (size_t i = 0; i < std::size(Sizes); ++i)
        texts.emplace_back(fonts).Set(firstLetters, {.language = "zh"});

    DrawList list;
    const auto drawFrame = [&] {
        list.Clear();
        for (size_t i = 0; i < texts.size(); ++i)
            texts[i].Draw(list, {}, {}, Sizes[i]);
        sprites.Pages().TakeChanges();
        return list.Entries().size();
    };
    // The second frame needs the same glyphs again and must be complete too.
    for (int frame = 0; frame < 2; ++frame)
        EXPECT_EQ(drawFrame(), Count * std::size(Sizes)) << "all characters must be drawn in the same frame";

    // Draws other characters, until the first ones are removed from the texture pages.
    for (int round = 1; round < 5; ++round) {
        // Round 1 starts at letter 1000, just after the first set, so no round repeats a letter.
        Text others(fonts);
        others.Set(ChineseLetters(Count * round, Count), {.language = "zh"});
        list.Clear();
        others.Draw(list, {}, {}, 56);
        sprites.Pages().TakeChanges();
        EXPECT_EQ(list.Entries().size(), Count);
    }
    // Makes sure that glyphs really were removed, as the checks below would prove little
    // otherwise.
    EXPECT_GT(fonts.ForgottenCount(), 0);
    EXPECT_EQ(drawFrame(), Count * std::size(Sizes));

    const Font* font = fonts.FontOf(0x4E00, false, "zh");
    for (const uint32_t glyph : {1000u, 1500u, 2000u}) {
        const Sprite* sprite = fonts.GlyphOf(*font, glyph, 56, false);
        ASSERT_TRUE(sprite);
        // Compares the pixels in the pages with a fresh drawing of the glyph. This would reveal a
        // glyph whose place was given to another one.
        EXPECT_EQ(SpriteExtensions::GetPixels(*sprite, sprites.Pages()).pixels,
                  font->Draw(glyph, 56, false).image.pixels);
    }
}

TEST_F(TextTest, DrawsUnchangedTextWithoutAllocating) {
    const TextStyle style{.width = 5, .outline = Color{0, 0, 0, 1}};
    DrawList list;
    const auto draw = [&] {
        list.Clear();
        text.Set("a rabbit leaps over the moon", style);
        text.Draw(list, {}, {}, 60);
    };
    // The first drawing may allocate while it lays out the text and creates glyphs.
    draw();
    const size_t before = AllocationCount();
    draw();
    EXPECT_EQ(AllocationCount(), before);
    EXPECT_EQ(list.Entries().size(), 2u * 23); // each character and its outline, except spaces
}

} // namespace
} // namespace warren
