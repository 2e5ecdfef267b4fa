// Draws art of the game on one sheet. It needs no display:
//
//     gallery atlas ui/things sheet.png                 the sprites of a folder and of all folders in it
//     gallery rig rabbit_front sheet.png idle_south     a row for each animation (all if none is named)
//     gallery particles FireParticles sheet.png         one or more effects, each at eight moments
//     gallery ground forest sheet.png                   an island in the style of a theme
//     gallery kinds forest sheet.png                    each kind of entity in the catalogue, as in a level
//     gallery characters sheet.png                      each character from four sides, standing and moving
//     gallery items rabbit sheet.png                    all skins of the rabbit, or all rings
//     gallery levels sheet.png                          the first view of each level, or of the given files
//     gallery text th sheet.png                         all strings of the game in a language, or in `all`
//     gallery ui forest de 380x736 sheet.png            the interface on a screen of this size: all controls, rows
//                                                       and pages, or only the templates that are named
//
// `--zoom PIXELS` sets the size of a tile (96 by default), `--ground hell` or `snow` the colour of the background.

#include "FirstPictures.h"
#include "Interfaces.h"
#include "Levels.h"
#include "Sheet.h"

#include "core/CommandLine.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/GameWindow.h"

#include <algorithm>
#include <stdexcept>

using namespace warren;

namespace {

Color GroundOf(const std::string& theme) {
    if (theme == "hell")
        return {0.48f, 0.31f, 0.41f, 1};
    if (theme == "snow")
        return {0.91f, 0.95f, 0.98f, 1};
    return {0.56f, 0.81f, 0.36f, 1};
}

struct Order {
    std::vector<std::string> words;  // arguments before the name of the output file
    std::vector<std::string> choice; // arguments after the name of the output file
    int zoom;
    Color ground;
};

Result<Image> Draw(const GameWindow& window, const Order& order, Result<Sheet> sheet) {
    if (!sheet)
        return Failure{sheet.Error()};
    return DrawSheet(*window.renderer, *sheet, order.zoom, order.ground);
}

Result<Image> DrawAtlas(GameWindow& window, const Order& order) {
    return Draw(window, order, AtlasSheet(window.media->Sprites(), order.words[0]));
}

Result<Image> DrawRig(GameWindow& window, const Order& order) {
    return Draw(window, order, RigSheet(window.media->Sprites(), order.words[0], order.choice));
}

Result<Image> DrawParticles(GameWindow& window, const Order& order) {
    std::vector<std::string> names = order.words;
    names.insert(names.end(), order.choice.begin(), order.choice.end());
    return Draw(window, order, ParticleSheet(window.media->Sprites(), names));
}

Result<Image> DrawCharacters(GameWindow& window, const Order& order) {
    return Draw(window, order, CharacterSheet(*window.media));
}

Result<Image> DrawItems(GameWindow& window, const Order& order) {
    return Draw(window, order, ItemSheet(*window.media, order.words[0]));
}

Result<Image> DrawText(GameWindow& window, const Order& order) {
    return Draw(window, order, TextSheet(window.media->Sprites(), order.words[0], order.zoom));
}

Result<Image> DrawLevels(GameWindow& window, const Order& order) {
    if (auto failure = LocalBuilderItemManager::LoadShipped()) // levels can't be read without the catalogue
        return std::move(*failure);
    return DrawFirstPictures(*window.renderer, *window.media, order.choice);
}

// Reads the theme, and loads the catalogue, which levels need.
Result<Theme> ReadTheme(const Order& order) {
    const Theme theme = ThemeExtensions::ToTheme(order.words[0]);
    if (theme == Theme::Universal)
        return Failure{"there is no theme " + order.words[0]};
    if (auto failure = LocalBuilderItemManager::LoadShipped())
        return std::move(*failure);
    return theme;
}

template<auto DrawLevel> Result<Image> DrawInTheme(GameWindow& window, const Order& order) {
    const Result<Theme> theme = ReadTheme(order);
    if (!theme)
        return Failure{theme.Error()};
    const auto level = DrawLevel(*window.renderer, *window.media, *theme, order.zoom);
    return level ? Result<Image>((*level)->Read()) : Failure{level.Error()};
}

Result<Image> DrawInterface(GameWindow& window, const Order& order) {
    const Result<Theme> theme = ReadTheme(order);
    if (!theme)
        return Failure{theme.Error()};
    return DrawInterface(window, *theme, order.words[1], order.words[2], order.choice);
}

struct Exhibition {
    std::string_view kind;
    std::vector<std::string_view> words;
    std::string_view choice;
    Result<Image> (*draw)(GameWindow& window, const Order& order);
};

const Exhibition Exhibitions[] = {
    {"atlas", {"FOLDER"}, "", DrawAtlas},
    {"rig", {"NAME"}, "[ANIMATION...]", DrawRig},
    {"particles", {"NAME"}, "[NAME...]", DrawParticles},
    {"ground", {"THEME"}, "", DrawInTheme<DrawIsland>},
    {"kinds", {"THEME"}, "", DrawInTheme<DrawKinds>},
    {"characters", {}, "", DrawCharacters},
    {"items", {"CLASS"}, "", DrawItems},
    {"levels", {}, "[LEVEL.json...]", DrawLevels},
    {"text", {"LANGUAGE"}, "", DrawText},
    {"ui", {"THEME", "LANGUAGE", "WIDTHxHEIGHT"}, "[TEMPLATE...]", DrawInterface},
};

std::string Usage() {
    std::string usage = "usage:";
    for (const Exhibition& exhibition : Exhibitions) {
        usage.append("\n  gallery ").append(exhibition.kind);
        for (const std::string_view word : exhibition.words)
            usage.append(" ").append(word);
        usage.append(" FILE.png ").append(exhibition.choice);
    }
    return usage;
}

int Run(CommandLine line) {
    constexpr int UsualZoom = 96;
    Order order{.words = {},
                .choice = {},
                .zoom = line.TakeNumber("--zoom", 1).value_or(UsualZoom),
                .ground = GroundOf(line.Take("--ground"))};
    const std::vector<std::string> words = line.TakeRest();
    const auto* exhibition =
        words.empty() ? std::end(Exhibitions) : std::ranges::find(Exhibitions, words[0], &Exhibition::kind);
    if (exhibition == std::end(Exhibitions) || words.size() < exhibition->words.size() + 2)
        throw std::invalid_argument("something is missing, or too much");
    const auto file = words.begin() + 1 + static_cast<ptrdiff_t>(exhibition->words.size());
    order.words.assign(words.begin() + 1, file);
    order.choice.assign(file + 1, words.end());

    Result<GameWindow> window = GameWindow::Open({.title = "Gallery", .isOffscreen = true});
    if (!window)
        return FailWith(window.Error());
    const Result<Image> image = exhibition->draw(*window, order);
    if (!image)
        return FailWith(image.Error());
    if (const auto failure = WritePng(*file, *image))
        return FailWith(failure->message);
    return 0;
}

} // namespace

int main(int count, char** words) {
    return RunProgram(Usage(), count, words, Run);
}
