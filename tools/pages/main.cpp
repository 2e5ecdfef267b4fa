// Draws pages of the menu as players meet them, over a level, side by side in several languages:
//
//     pages 380x736 en,de,ja,th sheet.png zbp_settings_page language_page
//
// After a page may follow the controls to press there, by their names: `items_page/mine/rings/first`, or `first:2`
// for the third. Modals are drawn with the content of a sample: `RewardModal:full/action`. `toast:Errors.NO_INTERNET`
// tells the term "Errors/NO_INTERNET" in passing, over the level or, as in `items_page/toast:SAVED`, over the page.
//
// The player is new, unless `--data FILE.sql` changes his backend. `full.sql` gives him a rich life. `--phone` draws
// them as on a phone.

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

// It begins with a player whom the backend knows.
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
    // The page that was open last would stay as it is, in another language.
    scene.Menu().LoadPageData(PulloutPageData::Find(name == "privacy_page" ? "keys_page" : "privacy_page"));
    scene.DisplayPulloutMenu(page);
    return true;
}

// The first of the steps is the name of a page or a modal.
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

// A row for each page, a column for each language.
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
