#pragma once

#include "engine/Color.h"
#include "engine/Result.h"

#include <string>
#include <string_view>

namespace warren {

// The colours that the whole interface shares, so that it can be repainted in one place. Templates name them.
class ColorPalette {
public:
    Color lightTextColor;
    Color darkTextColor;
    Color altTextColor;
    Color chosenTextColor; // glows, but is as dark as a text must be on paper
    Color lightBackgroundColor;
    Color darkBackgroundColor;
    Color altBackgroundColor;
    Color successColor;
    Color errorColor;
    Color grayColor;
    Color goldColor;
    Color gemsColor;
    Color burnedColor;
    Color frozenColor;
    Color poisonedColor;
    Color charmedColor;

    // From `content/ui/palette.json`: {"lightTextColor": "#ffffff", ...}.
    static Result<ColorPalette> Load();

    // By the name of a colour above, without "Color" ("lightText"), or as "#rrggbb" or "#rrggbbaa". What is neither is
    // reported, and striking.
    Color Get(std::string_view name) const;
};

} // namespace warren
