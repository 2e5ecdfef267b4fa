/*
 * Finds the texts, colours and stars for a rarity in one constant table. The lookups go through
 * Of(), which takes the rarity's numeric value as the row and falls back to the first row. That
 * row, common, is also a special case: its title has no rarity in it, and SetRarity() hides its
 * label. FlashNFTColors() doesn't use the table, but runs an endless routine on the label.
 */
#include "app/items/RarityExtensions.h"

#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"
#include "ui/GraphicExtensions.h"
#include "ui/Label.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace warren::RarityExtensions {

namespace {

struct Presentation {
    const char* term;
    // A pointer to a member, so that ToColor() reads the colour from the palette its caller
    // passes.
    Color ColorPalette::* color;
    const char* star; // null if the rarity has no stars
    int starCount;
    Color backdrop;
    Color ink;
};

// The order must match the numeric values of Rarity, because Of() uses them as the index. Common
// must stay first: it is the fallback, and other functions recognise it by its address.
constexpr std::array<Presentation, 8> Presentations = {{
    {"COMMON", &ColorPalette::grayColor, nullptr, 0, {1, 0.92f, 0.78f}, {0.41f, 0.35f, 0.43f}},
    {"UNCOMMON", &ColorPalette::grayColor, "uncommon", 1, {0.87f, 0.95f, 0.8f}, {0.28f, 0.4f, 0.15f}},
    {"RARE", &ColorPalette::lightTextColor, "rare", 2, {0.84f, 0.89f, 1}, {0.18f, 0.33f, 0.64f}},
    {"EPIC", &ColorPalette::goldColor, "epic", 3, {1, 0.9f, 0.68f}, {0.54f, 0.29f, 0.02f}},
    {"LEGENDARY", &ColorPalette::gemsColor, "legendary", 4, {0.76f, 0.92f, 1}, {0.02f, 0.37f, 0.5f}},
    {"NFT", &ColorPalette::errorColor, nullptr, 0, {1, 0.84f, 0.94f}, {0.6f, 0.17f, 0.42f}},
    {"MYTHIC", &ColorPalette::errorColor, "mythic", 5, {1, 0.85f, 0.81f}, {0.64f, 0.17f, 0.14f}},
    {"PERFECT", &ColorPalette::successColor, "perfect", 6, {0.83f, 0.96f, 0.74f}, {0.15f, 0.42f, 0.1f}},
}};

// Treats unknown values as common: a newer backend may have more rarities.
const Presentation& Of(Rarity rarity) {
    // A negative value would become a huge size_t, and so fall back to row 0 as well.
    const auto index = static_cast<size_t>(rarity);
    return Presentations[index < Presentations.size() ? index : 0];
}

std::string ToUpper(std::string_view text) {
    std::string upper(text);
    // Takes an unsigned char because std::toupper is undefined for negative char values other than
    // EOF.
    std::ranges::transform(upper, upper.begin(), [](unsigned char c) { return static_cast<char>(std::toupper(c)); });
    return upper;
}

Routine FlashColors(Ref<Label> text) {
    constexpr float FramesPerColor = 20;
    const ColorPalette& palette = MediaOf(*text).palette;
    for (size_t i = 0;; ++i) {
        co_await NextFrame{}; // the animation of a hidden text ends immediately, so the loop has to wait here
        const Color colors[] = {palette.errorColor, palette.successColor, palette.darkTextColor, palette.gemsColor};
        // Each fade starts from the label's present colour, so nothing jumps. The four targets
        // repeat in turn: i = 5 gives index 1, successColor.
        co_await GraphicExtensions::AnimateColor(*text, FramesPerColor, text->GetColor(), colors[i % std::size(colors)],
                                                 EaseFunction::Linear);
    }
}

} // namespace

Color ToColor(Rarity rarity, const ColorPalette& palette) {
    return palette.*Of(rarity).color;
}

Color ToBackdrop(Rarity rarity) {
    return Of(rarity).backdrop;
}

Color ToInk(Rarity rarity) {
    return Of(rarity).ink;
}

std::string ToSpriteText(Rarity rarity) {
    std::string text;
    // RARE has a count of 2, so its tag appears twice. Where star is null the count is 0, so the
    // null is never read.
    for (int i = 0; i < Of(rarity).starCount; ++i)
        text += std::string("<sprite=ui/rarities/") + Of(rarity).star + ">";
    return text;
}

std::string ToTerm(Rarity rarity) {
    return Of(rarity).term;
}

std::string ToLocalizedText(Rarity rarity, const Terms& terms) {
    return std::string(terms.Get(Of(rarity).term));
}

std::string ToFoundTitleTerm(Rarity rarity, std::string_view itemClass) {
    // Compares addresses, not values, so an unknown rarity also gets the common title.
    if (&Of(rarity) == &Presentations.front())
        return "Modal/" + ToUpper(itemClass) + "_FOUND";
    return "Modal/YOU_FOUND_" + ToTerm(rarity) + "_" + ToUpper(itemClass);
}

void SetRarity(Label& text, Rarity rarity) {
    const bool isShown = &Of(rarity) != &Presentations.front();
    // Set in both cases, so a label that was hidden for a common item returns when it is reused
    // for a rarer one.
    text.Owner().SetActive(isShown);
    if (!isShown)
        return;
    text.SetTerm(ToTerm(rarity));
    text.SetColor(ToInk(rarity));
}

RoutineHandle FlashNFTColors(Label& text) {
    return text.StartRoutine(FlashColors(&text));
}

} // namespace warren::RarityExtensions
