// Draws the art on one sheet, without a display:
//
//     gallery atlas things/crate_wood sheet.png         the pictures of a folder and all below it
//     gallery rig rabbit_front sheet.png idle run       a row for each animation (all when none is named)
//     gallery particles FireParticles sheet.png         an effect at 8 moments; more may be named
//     gallery ground forest sheet.png                   an island in the look of a theme
//     gallery kinds forest sheet.png                    every kind of the catalogue, as a level draws it
//     gallery characters sheet.png                      each character in four directions, at rest and on the move
//     gallery items rabbit sheet.png                    all skins of the rabbit, or all rings
//     gallery levels sheet.png                          what one sees first of each level, or of the files named
//     gallery text th sheet.png                         all that the game says in a language, or in `all`
//     gallery ui forest de 380x736 sheet.png            the interface on a screen of that size: every control in every
//                                                       state, every row, every page; or only those that are named
//
// `--zoom PIXELS` sets the pixels of a tile, 96 when absent; `--ground hell` or `snow` what it lies on.

#include "FirstPictures.h"
#include "Interfaces.h"
#include "Levels.h"
#include "Sheet.h"

#include "core/CommandLine.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/GameWindow.h"

#include <cstdio>
#include <stdexcept>

using namespace warren;

namespace {

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

Color GroundOf(const std::string& theme) {
    if (theme == "hell")
        return {0.48f, 0.31f, 0.41f, 1};
    if (theme == "snow")
        return {0.91f, 0.95f, 0.98f, 1};
    return {0.56f, 0.81f, 0.36f, 1};
}

Result<Sheet> MakeSheet(Media& media, const std::vector<std::string>& words, int zoom) {
    if (words[0] == "characters")
        return CharacterSheet(media);
    SpriteCache& sprites = media.Sprites();
    std::vector<std::string> names(words.begin() + 3, words.end());
    if (words[0] == "rig")
        return RigSheet(sprites, words[1], names);
    if (words[0] == "particles") {
        names.insert(names.begin(), words[1]);
        return ParticleSheet(sprites, names);
    }
    if (words[0] == "items")
        return ItemSheet(media, words[1]);
    if (words[0] == "text")
        return TextSheet(sprites, words[1], zoom);
    return AtlasSheet(sprites, words[1]);
}

Result<Image> MakeImage(GameWindow& window, const std::vector<std::string>& words, int zoom, Color ground) {
    if (words[0] == "levels")
        return DrawFirstPictures(*window.renderer, *window.media, {words.begin() + 2, words.end()});
    if (words[0] == "ground" || words[0] == "kinds" || words[0] == "ui") {
        const Theme theme = ThemeExtensions::ToTheme(words[1]);
        if (theme == Theme::Universal)
            return Failure{"there is no theme " + words[1]};
        if (auto failure = LocalBuilderItemManager::LoadShipped())
            return std::move(*failure);
        if (words[0] == "ui")
            return DrawInterface(window, theme, words[2], words[3], {words.begin() + 5, words.end()});
        const auto level = (words[0] == "kinds" ? DrawKinds : DrawIsland)(*window.renderer, *window.media, theme, zoom);
        return level ? Result<Image>((*level)->Read()) : Failure{level.Error()};
    }
    Result<Sheet> sheet = MakeSheet(*window.media, words, zoom);
    if (!sheet)
        return Failure{sheet.Error()};
    return DrawSheet(*window.renderer, *sheet, zoom, ground);
}

int Draw(CommandLine line) {
    constexpr int UsualZoom = 96;
    const int zoom = line.TakeNumber("--zoom", 1).value_or(UsualZoom);
    const Color ground = GroundOf(line.Take("--ground"));
    const std::vector<std::string> words = line.TakeRest();
    const std::string kind = words.empty() ? "" : words[0];
    const size_t fileWord = kind == "characters" || kind == "levels" ? 1 : kind == "ui" ? 4 : 2;
    if (words.size() <= fileWord)
        return Fail("usage: gallery atlas FOLDER FILE.png | gallery rig NAME FILE.png [ANIMATION...] | "
                    "gallery particles NAME FILE.png [NAME...] | gallery ground THEME FILE.png | "
                    "gallery kinds THEME FILE.png | gallery characters FILE.png | gallery items CLASS FILE.png | "
                    "gallery levels FILE.png [LEVEL.json...] | "
                    "gallery text LANGUAGE FILE.png | "
                    "gallery ui THEME LANGUAGE WIDTHxHEIGHT FILE.png [TEMPLATE...]");

    Result<GameWindow> window = GameWindow::Open({.title = "Gallery", .isOffscreen = true});
    if (!window)
        return Fail(window.Error());
    const Result<Image> image = MakeImage(*window, words, zoom, ground);
    if (!image)
        return Fail(image.Error());
    if (const auto failure = WritePng(words[fileWord], *image))
        return Fail(failure->message);
    return 0;
}

} // namespace

int main(int count, char** words) {
    try {
        return Draw(CommandLine(count, words));
    } catch (const std::invalid_argument& error) {
        return Fail(error.what());
    }
}
