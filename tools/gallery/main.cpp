// Draws the art on one sheet, without a display:
//
//     gallery atlas things/crate_wood sheet.png         the pictures of a folder and all below it
//     gallery rig rabbit_front sheet.png idle run       a row for each animation (all when none is named)
//     gallery ground forest sheet.png                   an island in the look of a theme
//     gallery text th sheet.png                         all that the game says in a language, or in `all`
//
// `--zoom PIXELS` sets the pixels of a tile, 96 when absent.

#include "Island.h"
#include "Sheet.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

using namespace warren;

namespace {

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

// Takes `--zoom N` out of the words.
int TakeZoom(std::vector<std::string>& words) {
    constexpr int Usual = 96;
    const auto option = std::ranges::find(words, "--zoom");
    if (option == words.end() || option + 1 == words.end())
        return Usual;
    int zoom = 0;
    const std::string& number = *(option + 1);
    std::from_chars(number.data(), number.data() + number.size(), zoom);
    words.erase(option, option + 2);
    return zoom > 0 ? zoom : Usual;
}

Result<Sheet> MakeSheet(std::string_view kind, const std::string& name, const std::vector<std::string>& animations,
                        Studio& studio, int zoom) {
    if (kind == "rig")
        return RigSheet(studio.Sprites(), name, animations);
    if (kind == "ground")
        return IslandSheet(studio.Sprites(), name);
    if (kind == "text")
        return TextSheet(studio.Sprites(), name, zoom);
    return AtlasSheet(studio.Sprites(), name);
}

} // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    const int zoom = TakeZoom(words);
    if (words.size() < 3)
        return Fail("usage: gallery atlas FOLDER FILE.png | gallery rig NAME FILE.png [ANIMATION...] | "
                    "gallery ground THEME FILE.png | gallery text LANGUAGE FILE.png");

    Result<std::unique_ptr<Studio>> studio = Studio::Open();
    if (!studio)
        return Fail(studio.Error());
    const std::vector<std::string> names(words.begin() + 3, words.end());
    Result<Sheet> sheet = MakeSheet(words[0], words[1], names, **studio, zoom);
    if (!sheet)
        return Fail(sheet.Error());
    if (const auto failure = WritePng(words[2], (*studio)->Draw(*sheet, zoom)))
        return Fail(failure->message);
    return 0;
}
