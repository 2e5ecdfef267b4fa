#pragma once

#include "engine/Color.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// How a part of a text differs from the rest.
struct MarkupStyle {
    std::optional<Color> color;
    bool isBold = false;
    float size = 1;        // times that of the text
    std::string link = {}; // the id of what a click there opens

    friend bool operator==(const MarkupStyle&, const MarkupStyle&) = default;
};

// Text with tags, taken apart:
//
//     <b>bold</b>  <color=#FF8800>orange</color>  <size=1.5>larger</size>  <sprite=things/key/idle>
//     <link=terms>what opens when it is clicked</link>
//
// What isn't such a tag stays text. <lt> is the character < itself.
struct Markup {
    struct Span {
        size_t begin = 0; // in bytes of the plain text; it ends where the next begins
        MarkupStyle style;
        std::string sprite; // stands for the one character U+FFFC
    };

    std::string text;
    std::vector<Span> spans;

    static Markup Parse(std::string_view source);

    // For a text that is put into another with tags: whatever it holds is shown, not read.
    static std::string Escape(std::string_view text);
};

} // namespace warren
