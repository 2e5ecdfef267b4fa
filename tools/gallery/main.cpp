// Draws the art on one sheet, without a display:
//
//     gallery atlas things/crate_wood sheet.png         the pictures of a folder and all below it
//     gallery rig rabbit_front sheet.png idle run       a row for each animation (all when none is named)
//     gallery text sheet.png                            all that the game says, in all its languages
//
// `--zoom PIXELS` sets the pixels of a tile, 96 when absent.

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

} // namespace

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    const int zoom = TakeZoom(words);
    const bool isText = !words.empty() && words[0] == "text";
    if (words.size() < (isText ? 2 : 3))
        return Fail("usage: gallery atlas FOLDER FILE.png | gallery rig NAME FILE.png [ANIMATION...] | "
                    "gallery text FILE.png");

    Result<std::unique_ptr<Studio>> studio = Studio::Open();
    if (!studio)
        return Fail(studio.Error());
    Fonts fonts((*studio)->Sprites());
    Result<Sheet> sheet = isText ? TextSheet(fonts, zoom)
                          : words[0] == "rig"
                              ? RigSheet((*studio)->Sprites(), words[1], {words.begin() + 3, words.end()})
                              : AtlasSheet((*studio)->Sprites(), words[1]);
    if (!sheet)
        return Fail(sheet.Error());
    if (const auto failure = WritePng(words[isText ? 1 : 2], (*studio)->Draw(*sheet, zoom)))
        return Fail(failure->message);
    return 0;
}
