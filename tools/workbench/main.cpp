// Draws the builder while somebody works in it, side by side in several languages:
//
//     workbench 1280x720 en,de sheet.png theme:snow take:ground drag:5,5:9,5 take:gold over:7,7
//
// A row of pictures is drawn at the end, and wherever a step says `picture`, once all is at rest, or `now`. The others
// are: `theme:THEME` before all others; `take:KIND` clicks a card; `put:X,Y` clicks a cell, `over:X,Y` only points at
// it, and `drag:X,Y:X,Y` goes from one to the other; `edit:X,Y` clicks with the right button; `press:CONTROL` is a
// button by its name, `press:CONTROL:2` the third of that name, and `key:KEY` one of the keyboard; `wait:FRAMES`.
//
// `open:FILE` before all others builds on at a level file, in which everything may be used. `keep:FILE` saves, as the
// button does it, and writes what was saved as such a file.
//
// To see how it moves, `film:25` runs at 25 frames a second from then on and takes a picture every 50 ms, until
// `film:0`:
//
//     workbench 480x270 en film.png film:25 finger:1 down:7,8 wait:15 glide:4,4 up wait:5 film:0
//
// With `--phone` before all else it is a phone: `workbench --phone 390x844 de phone.png finger:1 put:5,5`.
// `finger:N` is what presses from now on, 0 the mouse; `down:X,Y`, `glide:X,Y` and `up`, where halves are the edges
// between cells; `hold:KEY` and `let:KEY`. In one language, the pictures stand in rows.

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

// What the first step may say of the level.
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

// One language is read line by line; several stand side by side.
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
