/*
 * Prints lines to standard error and hands them to listeners. Write replaces control characters
 * first and converts colour markup second, because the conversion adds escape characters that the
 * replacement would destroy. Listeners get the line as it was passed in, with its markup and
 * control characters.
 */
#include "engine/Console.h"

#include "engine/Color.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string>
#include <unistd.h>

namespace warren::Console {

namespace {

Severity leastShown = Severity::Info;

// White becomes the terminal's default colour, because the background may be white.
std::string EscapeFor(std::string_view hex) {
    // Text that isn't a colour also selects the default, which is how a closing tag ends a colour.
    const std::optional<Color> color = ColorFromHex(hex);
    if (!color || *color == White)
        return "\x1b[39m";
    // Rounds back to a whole byte: "#804000" gives 128, 64 and 0.
    const auto part = [](float share) { return std::to_string(std::lround(share * 255)); };
    return "\x1b[38;2;" + part(color->r) + ";" + part(color->g) + ";" + part(color->b) + "m";
}

std::string ForTerminal(std::string_view line) {
    constexpr std::string_view Begin = "<color=";
    constexpr std::string_view End = "</color>";
    std::string text;
    while (!line.empty()) {
        const size_t close = line.find('>');
        if (line.starts_with(End)) {
            text += EscapeFor({});
            line.remove_prefix(End.size());
        } else if (line.starts_with(Begin) && close != line.npos) {
            text += EscapeFor(line.substr(Begin.size(), close - Begin.size()));
            line.remove_prefix(close + 1);
        } else {
            // The search skips the first character, so a "<" that begins no complete tag is kept
            // as text and the loop still advances. "a<b" is copied as "a", then "<b".
            const size_t next = std::min(line.find('<', 1), line.size());
            text += line.substr(0, next);
            line.remove_prefix(next);
        }
    }
    return text;
}

} // namespace

std::string ReplaceControlCharacters(std::string_view text) {
    std::string safe;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        // In UTF-8 the control characters from 128 to 159 are two bytes, of which the first is always 0xc2.
        const bool isLateControl =
            byte == 0xc2 && i + 1 < text.size() && static_cast<unsigned char>(text[i + 1]) < 0xa0;
        // Skips the second byte, so that the pair 0xc2 0x9b becomes a single "?".
        i += isLateControl ? 1 : 0;
        safe += isLateControl || (byte < ' ' && byte != '\n' && byte != '\t') || byte == 127 ? '?' : text[i];
    }
    return safe;
}

void Write(Severity severity, std::string_view line) {
    if (severity >= leastShown) {
        const std::string safe = ReplaceControlCharacters(line);
        std::fprintf(stderr, "%s\n", (ShowsColors() ? ForTerminal(safe) : safe).c_str());
    }
    OnLine().Raise(severity, line);
}

void SetLeastShown(Severity severity) {
    leastShown = severity;
}

bool ShowsColors() {
    // Determined on the first call and then kept, so later changes to the environment have no
    // effect.
    static const bool HasColors = [] {
        const char* terminal = std::getenv("TERM");
        return isatty(STDERR_FILENO) && terminal && std::string_view(terminal) != "dumb" && !std::getenv("NO_COLOR");
    }();
    return HasColors;
}

Event<Severity, std::string_view>& OnLine() {
    static Event<Severity, std::string_view> event;
    return event;
}

} // namespace warren::Console
