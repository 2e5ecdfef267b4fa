// Draws pages of the menu as players meet them, over a level, side by side in several languages:
//
//     pages 380x736 en,de,ja,th sheet.png zbp_settings_page language_page
//
// After a page may follow the controls to press there, by their names: `items_page/my_items/rings/first`. Modals are
// drawn with the content of a sample: `RewardModal:full/action`.
//
// The player is new, unless `--data FILE.sql` comes first, which changes his backend. `full.sql` gives him a rich life.

#include "SampleModals.h"

#include "core/TransformExtensions.h"
#include "engine/Files.h"
#include "offscreen/NewDevice.h"
#include "offscreen/OffscreenGame.h"
#include "offscreen/PictureSheet.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Control.h"
#include "ui/pullout/PulloutPageData.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <ranges>
#include <sqlite3.h>
#include <sstream>

namespace {

using namespace warren;

int Fail(const std::string& why) {
    std::fprintf(stderr, "%s\n", why.c_str());
    return 1;
}

std::vector<std::string> Split(const std::string& words, char separator) {
    std::vector<std::string> all;
    std::stringstream stream(words);
    for (std::string word; std::getline(stream, word, separator);)
        all.push_back(word);
    return all;
}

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

bool Press(const PulloutMenuScene& scene, const std::string& name) {
    // What lies in front hides others of its name.
    for (SceneObject* object : TransformExtensions::Descendants(scene.GetCanvas().Owner()) | std::views::reverse) {
        auto* control =
            object->name == name && object->IsActiveInHierarchy() ? object->GetComponent<Control>() : nullptr;
        if (!control || !control->IsInteractable())
            continue;
        control->OnSubmit();
        return true;
    }
    return false;
}

bool Open(PulloutMenuScene& scene, const std::string& name) {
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
        if (!Press(scene, steps[i]))
            return Failure{"there is nothing to press named " + steps[i]};
        game.RunFrames(40);
    }
    Image picture = game.program->TakePicture();
    scene.DismissPulloutMenu();
    scene.Modals().DismissModal();
    game.RunFrames(15);
    return picture;
}

// A row for each page, a column for each language.
Result<Image> DrawPages(int width, int height, const std::vector<std::string>& languages,
                        const std::vector<std::string>& pages) {
    const auto game = OffscreenGame::Open(width, height);
    if (!game)
        return Failure{game.Error()};
    PulloutMenuScene* scene = game->AwaitStart();
    if (!scene)
        return Failure{"the game doesn't begin"};
    std::vector<Image> pictures;
    for (const std::string& page : pages) {
        for (const std::string& language : languages) {
            game->app->SetLanguageCode(language);
            Result<Image> picture = DrawPage(*game, *scene, Split(page, '/'));
            if (!picture)
                return picture;
            pictures.push_back(std::move(*picture));
        }
    }
    return PictureSheet(pictures, static_cast<int>(languages.size()));
}

} // namespace

int main(int count, char** words) {
    std::string data;
    if (count > 2 && std::string_view(words[1]) == "--data") {
        data = words[2];
        count -= 2;
        words += 2;
    }
    int width = 0;
    int height = 0;
    if (count < 5 || std::sscanf(words[1], "%4dx%4d", &width, &height) != 2)
        return Fail("usage: pages [--data FILE.sql] WIDTHxHEIGHT LANGUAGE,LANGUAGE... FILE.png PAGE...");
    const NewDevice device;
    const auto unchanged = data.empty() ? std::nullopt : ChangeBackend(device.Folder(), data);
    const Result<Image> sheet = unchanged ? Result<Image>(*unchanged)
                                          : DrawPages(width, height, Split(words[2], ','), {words + 4, words + count});
    if (!sheet)
        return Fail(sheet.Error());
    if (const auto failure = WritePng(words[3], *sheet))
        return Fail(failure->message);
    return 0;
}
