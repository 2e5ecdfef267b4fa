/*
 * Turns tagged text into plain text and spans that begin at byte offsets in it. Markup::Parse cuts
 * the source at angle brackets and passes the pieces to Parser, which adds a span whenever the
 * style changes and keeps a stack of open tags. A rejected tag leaves the parser unchanged, so its
 * characters can still be added as text.
 */
#include "engine/text/Markup.h"

#include <algorithm>
#include <charconv>

namespace warren {

namespace {

constexpr std::string_view ObjectCharacter = "\uFFFC";

std::optional<float> NumberOf(std::string_view digits) {
    float number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The number must fill the whole value, so "1.5x" is rejected.
    if (error != std::errc() || end != digits.data() + digits.size())
        return std::nullopt;
    return number;
}

struct OpenTag {
    std::string_view name;
    MarkupStyle before;
};

bool Take(std::string_view& tag, std::string_view start) {
    if (!tag.starts_with(start))
        return false;
    tag.remove_prefix(start.size());
    return true;
}

class Parser {
public:
    Markup markup;

    // The first span begins at 0, so `spans.back()` is valid for the first tag too.
    Parser() { Begin({}); }

    void AddText(std::string_view text) { markup.text += text; }

    // False if it isn't a valid tag.
    bool AddTag(std::string_view tag) {
        if (Take(tag, "/"))
            return Close(tag);
        if (tag == "lt") {
            markup.text += '<';
            return true;
        }
        MarkupStyle style = markup.spans.back().style;
        if (tag == "b") {
            style.isBold = true;
            return Open("b", style);
        }
        if (Take(tag, "color=#")) {
            style.color = ColorFromHex(tag);
            // Open comes last because it already adds a span, which a rejected tag must not do.
            return tag.size() == 6 && style.color && Open("color", style);
        }
        if (Take(tag, "size=")) {
            const auto size = NumberOf(tag);
            // The condition is negated so that it also rejects NaN, which from_chars can read.
            if (!size || !(*size > 0 && *size <= 10))
                return false;
            // Nested sizes multiply: 2 inside 1.5 gives 3.
            style.size *= *size;
            return Open("size", style);
        }
        if (Take(tag, "link=")) {
            style.link = tag;
            style.isBold = true; // makes links visible
            return Open("link", style);
        }
        if (!Take(tag, "sprite="))
            return false;
        // This span holds only the replacement character. The second Begin ends it and returns to
        // the surrounding style.
        Begin(style).sprite = tag;
        markup.text += ObjectCharacter;
        Begin(style);
        return true;
    }

private:
    Markup::Span& Begin(const MarkupStyle& style) {
        return markup.spans.emplace_back(Markup::Span{markup.text.size(), style, {}});
    }

    bool Open(std::string_view name, const MarkupStyle& style) {
        // Must save the style before Begin adds the new one.
        _open.push_back({name, markup.spans.back().style});
        Begin(style);
        return true;
    }

    bool Close(std::string_view name) {
        // Only the innermost tag can be closed. In "<b><size=2></b>", the "</b>" stays as text.
        if (_open.empty() || _open.back().name != name)
            return false;
        Begin(_open.back().before);
        _open.pop_back();
        return true;
    }

    std::vector<OpenTag> _open;
};

} // namespace

Markup Markup::Parse(std::string_view source) {
    Parser parser;
    while (!source.empty()) {
        const size_t begin = std::min(source.find('<'), source.size());
        parser.AddText(source.substr(0, begin));
        source.remove_prefix(begin);
        // The source is now empty or starts with "<", so `end` is at least 1 if it is found.
        const size_t end = source.find('>');
        if (end != source.npos && parser.AddTag(source.substr(1, end - 1))) {
            source.remove_prefix(end + 1);
        } else if (!source.empty()) {
            // Consumes just the bracket, so that a tag further on is still found: in "1 < 2 <b>",
            // the first attempt reads " 2 <b" and fails, and a later one finds "<b>".
            parser.AddText("<");
            source.remove_prefix(1);
        }
    }
    return std::move(parser.markup);
}

std::string Markup::Escape(std::string_view text) {
    std::string escaped;
    for (const char character : text) {
        if (character == '<')
            escaped += "<lt>";
        else
            escaped += character;
    }
    return escaped;
}

} // namespace warren
