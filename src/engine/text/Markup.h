#pragma once

#include "engine/Color.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The style of a part of a text.
struct MarkupStyle {
    std::optional<Color> color;
    bool isBold = false;
    float size = 1;        // relative to the size of the text
    std::string link = {}; // id of the link that opens on a click; empty if there is none

    friend bool operator==(const MarkupStyle&, const MarkupStyle&) = default;
};

// A text with tags, parsed into plain text and styles:
//
//     <b>bold</b>  <color=#FF8800>orange</color>  <size=1.5>larger</size>  <sprite=things/key/idle>
//     <link=terms>what opens when it is clicked</link>
//
// Anything else in angle brackets is kept as text. <lt> stands for the character <.
struct Markup {
    struct Span {
        size_t begin = 0; // byte offset in the plain text; the span ends where the next one begins
        MarkupStyle style;
        std::string sprite; // if set, this sprite replaces the span's only character, U+FFFC
    };

    std::string text;
    std::vector<Span> spans;

    static Markup Parse(std::string_view source);

    // Escapes a text that is inserted into one with tags, so that any tags in it are shown literally.
    static std::string Escape(std::string_view text);
};

} // namespace warren
