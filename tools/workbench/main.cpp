// Carries out steps in the builder and writes pictures of it, side by side for several languages:
//
//     workbench 1280x720 en,de sheet.png theme:snow take:ground drag:5,5:9,5 take:gold over:7,7
//
// Optional first step:
//     theme:THEME        builds a new level in this theme
//     open:FILE          edits a level file; all objects are available
// Mouse and keys; a cell is X,Y:
//     take:KIND          clicks a card of the toolbox
//     put:X,Y            clicks a cell; edit:X,Y uses the right button, over:X,Y only points at it
//     drag:X,Y:X,Y       drags from one cell to another
//     press:CONTROL      presses a control by its name; press:CONTROL:2 presses the third one with that name
//     key:KEY            presses a key; hold:KEY and let:KEY only press or release it
// Touch:
//     finger:N           what the next steps use: a finger by its number, or 0 for the mouse
//     down:X,Y           touches the level; glide:X,Y moves there, up releases. Halves are the edges between cells
// Other steps:
//     wait:FRAMES        lets time pass
//     picture            takes a picture once nothing moves any more; `now` takes one immediately
//     film:25            runs at 25 frames per second and takes a picture every 50 ms, until film:0
//     keep:FILE          presses "save" and writes the saved level to a file
//
// There is always a picture at the end. With one language, the pictures are arranged in rows. With --phone as the first
// argument, the game behaves as on a phone. Examples:
//
//     workbench 480x270 en film.png film:25 finger:1 down:7,8 wait:15 glide:4,4 up wait:5 film:0
//     workbench --phone 390x844 de phone.png finger:1 put:5,5

#include "Workbench.h"

#include "level/LevelDrawing.h"
#include "offscreen/PictureOrder.h"
#include "offscreen/PictureSheet.h"
#include "offscreen/TemporaryDataFolder.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace {

using namespace warren;

constexpr const char* Usage = "usage: workbench [--phone] WIDTHxHEIGHT LANGUAGE,LANGUAGE... FILE.png STEP...";

// The level with which the builder opens, as given by the first step.
struct Beginning {
    Theme theme = Theme::Forest;
    std::optional<Level> known;
};

Result<Beginning> TakeBeginning(std::vector<std::string>& steps) {
    Beginning beginning;
    const std::string first = steps.empty() ? std::string() : steps.front();
    if (first.starts_with("theme:")) {
        beginning.theme = ThemeExtensions::ToTheme(first.substr(6));
    } else if (first.starts_with("open:")) {
        auto level = ReadLevelFile(first.substr(5));
        if (!level)
            return Failure{level.Error()};
        beginning.known = std::move(*level);
        beginning.known->isKingdom = true;
    } else {
        return beginning;
    }
    steps.erase(steps.begin());
    return beginning;
}

Result<std::vector<Image>> Draw(int width, int height, const std::string& language, std::vector<std::string> steps) {
    const auto game = OffscreenGame::Open(width, height);
    if (!game)
        return Failure{game.Error()};
    const auto beginning = TakeBeginning(steps);
    if (!beginning)
        return Failure{beginning.Error()};
    Workbench workbench(*game);
    if (!workbench.Open(beginning->theme, beginning->known))
        return Failure{"the builder doesn't open"};
    game->app->SetLanguageCode(language);
    for (const std::string& step : steps) {
        if (!workbench.Do(step))
            return Failure{"can't do " + step};
    }
    workbench.TakePicture();
    return workbench.Pictures();
}

// Arranges pictures in one language in rows, and those in several languages side by side.
Image Together(const std::vector<std::vector<Image>>& picturesByLanguage) {
    constexpr size_t MostInRow = 5;
    if (picturesByLanguage.size() == 1) {
        const std::vector<Image>& pictures = picturesByLanguage.front();
        return PictureSheet(pictures, static_cast<int>(std::min(pictures.size(), MostInRow)));
    }
    std::vector<Image> inRows;
    for (size_t row = 0; row < picturesByLanguage.front().size(); ++row) {
        for (const std::vector<Image>& pictures : picturesByLanguage)
            inRows.push_back(pictures[row]);
    }
    return PictureSheet(inRows, static_cast<int>(picturesByLanguage.size()));
}

int Run(CommandLine line) {
    const auto order = PictureOrder::Read(std::move(line));
    if (!order)
        throw std::invalid_argument("something is missing, or too much");
    const TemporaryDataFolder device;
    std::vector<std::vector<Image>> picturesByLanguage;
    for (const std::string& language : order->languages) {
        auto pictures = Draw(order->width, order->height, language, order->words);
        if (!pictures)
            return FailWith(pictures.Error());
        picturesByLanguage.push_back(std::move(*pictures));
    }
    const auto failure = WritePng(order->file, Together(picturesByLanguage));
    return failure ? FailWith(failure->message) : 0;
}

} // namespace

int main(int count, char** words) {
    return RunProgram(Usage, count, words, Run);
}
