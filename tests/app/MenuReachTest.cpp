// Uses every page of the menu with the arrow keys or a controller alone: every control must be reachable, the selection
// must be visible, and it must never get stuck. All texts must be in the player's language.

#include "AppFixture.h"
#include "InProject.h"

#include "core/DebugDevice.h"
#include "engine/Files.h"
#include "shell/menu/PulloutMenuScene.h"
#include "ui/Label.h"
#include "ui/Scroll.h"
#include "ui/ScrollList.h"
#include "ui/Tabs.h"
#include "ui/keys/SelectableExtensions.h"
#include "ui/pullout/PulloutPage.h"
#include "ui/pullout/PulloutPageData.h"

#include <deque>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <sqlite3.h>
#include <utility>

namespace warren {
namespace {

constexpr size_t Ways = 4;

// Rows are reused, so a control is identified by the names of its parents and the index of its row.
std::string NameOf(const SceneObject& control) {
    std::string name;
    for (const SceneObject* object = &control; object; object = object->Parent()) {
        const CellView* row = object->GetComponent<CellView>();
        const SceneObject* parent = object->Parent();
        const bool isNamed =
            !row && parent &&
            std::ranges::count(parent->Children(), object->name, [](const auto& child) { return child->name; }) == 1;
        size_t place = 0;
        while (!row && !isNamed && parent && parent->Children()[place].get() != object)
            ++place;
        name = "/" + object->name +
               (row       ? "#" + std::to_string(row->dataIndex)
                : isNamed ? ""
                          : std::to_string(place)) +
               name;
    }
    return name;
}

struct MenuReachTest : AppTest {
    PulloutMenuScene* scene = nullptr;
    std::unique_ptr<DebugDevice> controller;
    bool isByController = false;

    using Neighbours = std::array<std::optional<std::string>, Ways>;
    std::map<std::string, Neighbours> known;
    std::set<std::string> there;

    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            controller->Update();
            RunTicks(1);
        }
    }
    void Go(size_t way) {
        constexpr std::array Keys = {SDL_SCANCODE_DOWN, SDL_SCANCODE_RIGHT, SDL_SCANCODE_UP, SDL_SCANCODE_LEFT};
        constexpr std::array Buttons = {ControllerControl::DPadDown, ControllerControl::DPadRight,
                                        ControllerControl::DPadUp, ControllerControl::DPadLeft};
        if (isByController)
            controller->SetInput(Buttons[way]);
        else
            PushKey(Keys[way], true);
        Frames(1);
        if (!isByController)
            PushKey(Keys[way], false);
        Frames(1);
    }

    std::string Here() const {
        const SceneObject* selected = scene->GetCanvas().Selected();
        return selected ? NameOf(*selected) : std::string();
    }

    void LookAround() {
        scene->Menu().Owner().ForEachComponent<Control>([this](const Control& control) {
            if (SelectableExtensions::IsReachable(control))
                there.insert(NameOf(control.Owner()));
        });
    }

    // Waits until the list has scrolled to the selection.
    void ExpectToSeeSelection() {
        Frames(8);
        const SceneObject* selected = scene->GetCanvas().Selected();
        if (!selected)
            return;
        const Rect rect = selected->GetComponent<Element>()->RectOnCanvas();
        for (const SceneObject* object = selected->Parent(); object; object = object->Parent()) {
            if (!object->GetComponent<Scroll>())
                continue;
            const Rect seen = object->GetComponent<Element>()->RectOnCanvas();
            EXPECT_GE(rect.YMax(), seen.y + 4) << NameOf(*selected);
            EXPECT_LE(rect.y, seen.YMax() - 4) << NameOf(*selected);
        }
    }

    // The first step towards the nearest control that has an untried direction. Empty if all have been tried.
    std::optional<size_t> NextWay(const std::string& from) {
        std::deque<std::pair<std::string, std::optional<size_t>>> open = {{from, std::nullopt}};
        std::set<std::string> seen = {from};
        for (; !open.empty(); open.pop_front()) {
            const auto [at, first] = open.front();
            for (size_t way = 0; way < Ways; ++way) {
                const std::optional<std::string>& next = known[at][way];
                if (!next)
                    return first.value_or(way);
                if (seen.insert(*next).second)
                    open.emplace_back(*next, first.value_or(way));
            }
        }
        return std::nullopt;
    }

    void Walk(const std::string& page) {
        constexpr int UntilListsStandStill = 8;
        SCOPED_TRACE(page);
        std::set<std::string> unreached = WalkAround(0);
        if (!unreached.empty()) // tries again with pauses, because scrolling lists may have caused wrong steps
            unreached = WalkAround(UntilListsStandStill);
        EXPECT_EQ(unreached, std::set<std::string>());
    }

    // Returns the controls that weren't reached. Waits for `pause` frames before each step.
    std::set<std::string> WalkAround(int pause) {
        known.clear();
        there.clear();
        Go(0); // the first key press only selects a control
        constexpr int Patience = 2000;
        for (int step = 0; step < Patience; ++step) {
            const std::string here = Here();
            if (here.empty())
                return {"anything: has the page a control, and its template a ScrollerFormNavigation?"};
            if (!known.contains(here)) {
                ExpectToSeeSelection();
                LookAround();
            }
            const std::optional<size_t> way = NextWay(here);
            if (!way)
                break;
            Frames(pause);
            Go(*way);
            if (Here() == here && *way % 2 == 0) { // steps again, because the first step may only have scrolled
                Frames(6);
                Go(*way);
            }
            known[here][*way] = Here();
        }
        std::set<std::string> unreached = std::exchange(there, {});
        LookAround();
        std::erase_if(unreached, [this](const std::string& control) {
            // Ignores the row for loading more entries, which disappears when all are loaded.
            const bool hasGone = control.find("more_row") != std::string::npos && !there.contains(control);
            return hasGone || known.contains(control);
        });
        return unreached;
    }

    // Fills every list with rows. There is more than one page of rabbits.
    void FillDatabase() {
        std::string life;
        ASSERT_FALSE(Files::Read(InProject("tools/pages/full.sql"), life));
        life += "DELETE FROM inventoryItems WHERE json ->> '$.sourceInfo.numberId' > 50;";
        sqlite3* data = nullptr;
        sqlite3_open((folder.Path() / "backend" / "backend.sqlite").c_str(), &data);
        EXPECT_EQ(sqlite3_exec(data, life.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(data);
        sqlite3_close(data);
    }

    void Play() {
        width = 64; // a small window saves time, because there are many pages
        height = 36;
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        Close();
        FillDatabase();
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        scene = PlayScene();
        controller = std::make_unique<DebugDevice>();
    }

    void Open(const std::string& page) {
        scene->DisplayPulloutMenu(PulloutPageData::Find(page));
        Frames(15);
        ASSERT_TRUE(WaitUntil([this] { return !scene->Menu().IsLoading(); })) << page;
        Frames(2);
        EXPECT_FALSE(interface->Keys().AreKeysInUse() && Here().empty())
            << page << " must open with a selected control";
    }
};

TEST_F(MenuReachTest, KeysAndControllersReachEveryControlOfEveryPage) {
    Play();
    std::ifstream file(InProject("content/pages.json"));
    for (const auto& page : nlohmann::json::parse(file)) {
        const std::string name = page.at("name");
        Open(name);
        Tabs* tabs = scene->Menu().Page().PageContent()->GetComponent<Tabs>();
        for (const bool isController : {false, true}) {
            isByController = isController;
            Walk(name + (isController ? " by controller" : " by keys"));
        }
        for (int tab = 1; tabs && tabs->ToggleAt(tab); ++tab) {
            tabs->Open(tab);
            Frames(5);
            ASSERT_TRUE(WaitUntil([this] { return !scene->Menu().IsLoading(); })) << name;
            Walk(name + " " + std::to_string(tab));
        }
    }
}

// The player may change the language on another device, while a page is open here.
TEST_F(MenuReachTest, ChangingTheLanguageUpdatesEveryPageAndTheLevel) {
    Play();
    const auto texts = [this] {
        RunTicks(2);
        std::set<std::string> shown;
        for (const Label* label : program->GetScene().FindAll<Label>())
            shown.insert(label->Shown());
        return shown;
    };
    std::ifstream file(InProject("content/pages.json"));
    for (const auto& page : nlohmann::json::parse(file)) {
        const std::string name = page.at("name");
        if (name == "notifications_page" || name == "zbp_profile_page")
            continue; // skips pages that show texts from the backend, or the player's name
        app->SetLanguageCode("en");
        Open(name);
        app->SetLanguageCode("ja");
        std::set<std::string> old = texts();
        Open(name);
        for (const std::string& text : texts())
            old.erase(text);
        EXPECT_EQ(old, std::set<std::string>()) << name;
    }
}

} // namespace
} // namespace warren
