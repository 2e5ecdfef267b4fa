/*
 * Loads the interface's colours from a JSON file and looks them up by name. Both directions go
 * through one table that pairs a name with a pointer to a member, so a new colour needs a member
 * and a row there. Loading is strict and fails at the first bad entry, while a lookup logs a bad
 * name and still returns a colour.
 */
#include "ui/ColorPalette.h"

#include "core/Logger.h"
#include "engine/Json.h"
#include "engine/Resources.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace warren {

namespace {

struct Entry {
    std::string_view name;
    Color ColorPalette::* color;
};

// Each name is both a key in the JSON file and an argument that Get() accepts.
constexpr Entry Entries[] = {
    {"lightText", &ColorPalette::lightTextColor},
    {"darkText", &ColorPalette::darkTextColor},
    {"altText", &ColorPalette::altTextColor},
    {"chosenText", &ColorPalette::chosenTextColor},
    {"lightBackground", &ColorPalette::lightBackgroundColor},
    {"darkBackground", &ColorPalette::darkBackgroundColor},
    {"altBackground", &ColorPalette::altBackgroundColor},
    {"success", &ColorPalette::successColor},
    {"error", &ColorPalette::errorColor},
    {"gray", &ColorPalette::grayColor},
    {"gold", &ColorPalette::goldColor},
    {"gems", &ColorPalette::gemsColor},
    {"burned", &ColorPalette::burnedColor},
    {"frozen", &ColorPalette::frozenColor},
    {"poisoned", &ColorPalette::poisonedColor},
    {"charmed", &ColorPalette::charmedColor},
};

constexpr Color Striking{1, 0, 1, 1};

} // namespace

Result<ColorPalette> ColorPalette::Load() {
    const std::string file = "ui/palette.json";
    std::string text;
    if (const auto error = Resources::Read(file, text))
        return Failure{file + ": " + error.message()};
    const auto json = ParseJson(text);
    if (!json)
        return Failure{file + ": " + json.Error()};
    ColorPalette palette;
    for (const Entry& entry : Entries) {
        const auto value = json->find(std::string(entry.name));
        // A missing key, a value that isn't a string and text that can't be parsed all end as an
        // empty optional. The type is checked first, because get<std::string>() throws for other
        // types.
        const auto color =
            value != json->end() && value->is_string() ? ColorFromHex(value->get<std::string>()) : std::nullopt;
        if (!color)
            return Failure{file + ": \"" + std::string(entry.name) + "\" is to be a colour such as \"#ff8800\""};
        palette.*entry.color = *color;
    }
    return palette;
}

Color ColorPalette::Get(std::string_view name) const {
    const auto* entry = std::ranges::find(Entries, name, &Entry::name);
    if (entry != std::end(Entries))
        return this->*entry->color;
    if (name.starts_with('#')) {
        if (const auto color = ColorFromHex(name))
            return *color;
    }
    LogError(*this, "there is no colour named " + std::string(name));
    return Striking;
}

} // namespace warren
