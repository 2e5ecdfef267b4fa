// Draws pages of the menu over a level, side by side in several languages:
//
//     pages 380x736 en,de,ja,th sheet.png zbp_settings_page language_page
//
// A page may be followed by the names of controls to press: `items_page/mine/rings/first`, or `first:2` for the third
// item. Modals are drawn with sample data: `RewardModal:full/action`. `toast:Errors.NO_INTERNET` shows the term
// "Errors/NO_INTERNET" as a short notification, above the level, or above a page as in `items_page/toast:SAVED`.
//
// By default, the player is new. `--data FILE.sql` runs SQL on the backend's database first; `full.sql` adds items,
// friends and won levels. `--phone` draws the pages as on a phone.

#include "SampleModals.h"

#include "engine/Files.h"
#include "offscreen/OffscreenGame.h"
#include "offscreen/PictureOrder.h"
#include "offscreen/PictureSheet.h"
#include "offscreen/TemporaryDataFolder.h"
#include "shell/Toast.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/pullout/PulloutPageData.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <sqlite3.h>
#include <stdexcept>

namespace {

using namespace warren;

constexpr const char* Usage =
    "usage: pages [--data FILE.sql] [--phone] WIDTHxHEIGHT LANGUAGE,LANGUAGE... FILE.png PAGE...";

// Starts the game once, so that the backend creates the player, and then runs the SQL file on its database.
std::optional<Failure> ChangeBackend(const std::filesystem::path& folder, const std::string& file) {
    std::string sql;
    if (const std::error_code error = Files::Read(file, sql))
        return Failure{file + ": " + error.message()};
    {
        const auto game = OffscreenGame::Open(640, 360);
        if (!game)
            return Failure{game.Error()};
        if (!game->AwaitStart())
            return Failure{"the game doesn't begin"};
    }
    sqlite3* data = nullptr;
    sqlite3_open((folder / "backend" / "backend.sqlite").c_str(), &data);
    const bool isDone = sqlite3_exec(data, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK;
    const Failure failure = {sqlite3_errmsg(data)};
    sqlite3_close(data);
    return isDone ? std::nullopt : std::optional(failure);
}

bool IsToast(const std::string& step) {
    return step.starts_with("toast:");
}

void ShowToast(const std::string& step) {
    std::string term = step.substr(step.find(':') + 1);
    std::ranges::replace(term, '.', '/');
    Toast::DisplayError(std::move(term), {}, {});
}

bool Open(PulloutMenuScene& scene, const std::string& name) {
    if (IsToast(name)) {
        ShowToast(name);
        return true;
    }
    if (std::isupper(static_cast<unsigned char>(name.front()))) {
        scene.Modals().DisplayModal(MakeSampleModal(scene.Modals(), name));
        return true;
    }
    const PulloutPageData* page = PulloutPageData::Find(name);
    if (!page)
        return false;
    // Opens another page first, because a page that is still open would keep its old language.
    scene.Menu().LoadPageData(PulloutPageData::Find(name == "privacy_page" ? "keys_page" : "privacy_page"));
    scene.DisplayPulloutMenu(page);
    return true;
}

// The first step is the name of a page or a modal. The others are controls to press.
Result<Image> DrawPage(const OffscreenGame& game, PulloutMenuScene& scene, const std::vector<std::string>& steps) {
    if (!Open(scene, steps.front()))
        return Failure{"there is no page " + steps.front()};
    game.RunFrames(40);
    for (size_t i = 1; i < steps.size(); ++i) {
        if (IsToast(steps[i]))
            ShowToast(steps[i]);
        else if (!game.Press(steps[i]))
            return Failure{"there is nothing to press named " + steps[i]};
        game.RunFrames(40);
    }
    Image picture = game.program->TakePicture();
    Toast::Dismiss();
    scene.DismissPulloutMenu();
    scene.Modals().DismissModal();
    game.RunFrames(15);
    return picture;
}

// Draws a row for each page, and a column for each language.
Result<Image> DrawPages(const PictureOrder& order) {
    const auto game = OffscreenGame::Open(order.width, order.height);
    if (!game)
        return Failure{game.Error()};
    PulloutMenuScene* scene = game->AwaitStart();
    if (!scene)
        return Failure{"the game doesn't begin"};
    std::vector<Image> pictures;
    for (const std::string& page : order.words) {
        for (const std::string& language : order.languages) {
            game->app->SetLanguageCode(language);
            Result<Image> picture = DrawPage(*game, *scene, SplitWords(page, '/'));
            if (!picture)
                return picture;
            pictures.push_back(std::move(*picture));
        }
    }
    return PictureSheet(pictures, static_cast<int>(order.languages.size()));
}

int Run(CommandLine line) {
    const std::string data = line.Take("--data");
    const auto order = PictureOrder::Read(std::move(line));
    if (!order || order->words.empty())
        throw std::invalid_argument("something is missing, or too much");
    const TemporaryDataFolder device;
    if (const auto failure = data.empty() ? std::nullopt : ChangeBackend(device.Folder(), data))
        return FailWith(failure->message);
    const Result<Image> sheet = DrawPages(*order);
    if (!sheet)
        return FailWith(sheet.Error());
    const auto failure = WritePng(order->file, *sheet);
    return failure ? FailWith(failure->message) : 0;
}

} // namespace

int main(int count, char** words) {
    return RunProgram(Usage, count, words, Run);
}
