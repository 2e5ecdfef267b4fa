#pragma once

#include "engine/Color.h"
#include "engine/Result.h"

#include <string>
#include <string_view>

namespace warren {

// The colours of the whole interface. Templates refer to them by name.
class ColorPalette {
public:
    Color lightTextColor;
    Color darkTextColor;
    Color altTextColor;
    Color chosenTextColor; // bright, but dark enough to be readable on paper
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

    // Finds a colour by the name of its member without "Color": "lightText" is `lightTextColor`. Also parses "#rrggbb"
    // and "#rrggbbaa". Anything else is logged, and returns a striking colour.
    Color Get(std::string_view name) const;
};

} // namespace warren
