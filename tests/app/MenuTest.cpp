// Uses the menu over a running level, by window events.

#include "AppFixture.h"

#include "app/menu/play/LevelLink.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "backend/records/UserData.h"
#include "backend/social/RemoteNotificationsManager.h"
#include "core/DebugDevice.h"
#include "core/TransformExtensions.h"
#include "server/LocalBackend.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ColorPalette.h"
#include "ui/Label.h"
#include "ui/Picture.h"
#include "ui/ScrollList.h"
#include "ui/Slider.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"
#include "ui/keys/KeyBadge.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PageNavButton.h"
#include "ui/pullout/PulloutNavBar.h"
#include "ui/pullout/PulloutPage.h"

#include <SDL2/SDL.h>
#include <map>

namespace warren {
namespace {

// Drives the running program as a player would, with keys, the mouse and a controller, lets some
// ticks pass and then checks the menu, the settings and the game. Open must come before the other
// helpers, because it starts the program, waits until the level can be played and stores the menu
// that InRow and IsClosed use. Tests that call Close and then Open again check what survives a
// restart, and Open then finds the new menu. The test of LevelLink needs none of this and checks
// only how text is read.
struct MenuTest : AppTest {
    PulloutMenuScene* menu = nullptr;

    void Open() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        menu = program->GetScene().Find<PulloutMenuScene>();
        ASSERT_TRUE(menu);
        // Tests that open the menu with Escape or the Start button name no page. They count their
        // steps from the first row of this page, so another page here would break them.
        menu->Menu().initialPageData = ZBPageData::ZBPSettingsPageData();
        RunTicks(30);
    }

    // Looks up the page, the list and the cell anew on each call, so it may be used again after a
    // page has changed. The row must have a cell at that moment, because the result of CellAt is
    // used without a check for null.
    template<class T> T& InRow(int index, const char* name) {
        return Child<T>(*Child<ScrollList>(*menu->Menu().Page().PageContent(), "list").CellAt(index), name);
    }
    float MusicVolume() { return app->Device().Settings().musicVolume; }
    bool IsPaused() { return PlayScene()->Play().Game().Manager().IsPaused(); }
    // Not a mere query: it first runs 15 ticks, so that the closing menu can finish. The menu must
    // be gone and the game must no longer be paused.
    bool IsClosed() {
        RunTicks(15);
        return !menu->IsPulloutMenuDisplayed() && !IsPaused();
    }
};

TEST_F(MenuTest, PageButtonUnderThePointerIsHighlighted) {
    Open();
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(15);
    const Component& search = *menu->Menu().NavBar().GetPageNavButton(5);
    const auto color = [&] { return Child<Picture>(search, "icon").GetColor(); };
    const Color usual = color();
    const Element& element = *search.GetComponent<Element>();
    const Rect rect = element.RectOnCanvas();
    // Mouse events count pixels from the top of the window, but the canvas counts units from the
    // bottom. So the middle is scaled to pixels here and its y is flipped below: in a window 720
    // pixels high, 700 becomes 20.
    const Vector2 middle =
        Vector2{rect.x + rect.width / 2, rect.y + rect.height / 2} * element.GetCanvas()->PixelsPerUnit();
    PushMouse(SDL_MOUSEMOTION, {middle.x, static_cast<float>(height) - middle.y});
    RunTicks(2);
    EXPECT_NE(color(), usual);
    // Leaves the button for a corner of the window, so that the icon must get its usual color
    // back.
    PushMouse(SDL_MOUSEMOTION, {static_cast<float>(width) - 2, 2});
    RunTicks(2);
    EXPECT_EQ(color(), usual);
}

TEST_F(MenuTest, RowUnderTheMouseIsHighlightedAfterScrolling) {
    Open();
    menu->DisplayPulloutMenu(PulloutPageData::Find("language_page"));
    RunTicks(20);
    const auto& list = Child<ScrollList>(*menu->Menu().Page().PageContent(), "list");
    // Returns the index of the row's data, not its place on the screen, because cells are reused
    // while scrolling. It is -1 if no visible row is hovered.
    const auto hoveredRow = [&] {
        for (const CellView* row : list.VisibleCells()) {
            if (row->GetComponent<Button>()->IsHovered())
                return row->dataIndex;
        }
        return -1;
    };
    MoveMouse(list.CellAt(3)->GetComponent<Element>()->MiddleOnCanvas() * menu->GetCanvas().PixelsPerUnit());
    ASSERT_EQ(hoveredRow(), 3);
    SDL_Event wheel = EventOf(SDL_MOUSEWHEEL);
    // A negative value scrolls towards the end of the list. The pointer stays where it is, so the
    // highlight can only reach a later row if hovering is also updated after scrolling.
    wheel.wheel.preciseY = -2;
    SDL_PushEvent(&wheel);
    RunTicks(20);
    EXPECT_GT(hoveredRow(), 3);
}

TEST_F(MenuTest, NothingIsSelectedWhileTheMouseIsUsed) {
    Open();
    // The mouse must be used before the page opens, because the test is about what the page
    // selects when it appears and when its rows arrive.
    MoveMouse({10, 10});
    menu->DisplayPulloutMenu(ZBPageData::NotificationsPageData()); // its rows are loaded later
    RunTicks(10);
    EXPECT_FALSE(menu->GetCanvas().Selected());
}

// Without other players, nobody would read reports, and the page for privacy would be empty.
TEST_F(MenuTest, HidesSettingsThatNeedOtherPlayers) {
    LocalBackend::Settings settings;
    // The second backend gets its own folder, so that it doesn't share data with the one that the
    // fixture keeps in the same parent folder.
    settings.data.folder = folder.Path() / "theirs";
    const LocalBackend others(settings);
    // The first pass starts without a server address and the second with the address of the other
    // backend. Each expectation about rows below follows from whether this string is empty.
    for (const std::string& server : {std::string(), others.Url()}) {
        Close();
        Start(server);
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        PlayScene()->DisplayPulloutMenu(ZBPageData::ZBPSettingsPageData());
        RunTicks(20);
        ScrollList& list = Child<ScrollList>(*PlayScene()->Menu().Page().PageContent(), "list");
        std::map<std::string, int> rows;
        // The last two rows are skipped, so only the rows before them need a label called Text. In
        // a list of 12 rows, the loop reads rows 0 to 9.
        constexpr int GiftAndRabbit = 2;
        for (int row = 0; row < list.Count() - GiftAndRabbit; ++row) {
            // Only rows in or near the visible part have a cell, so the list must jump to each row
            // before its label can be read.
            list.JumpTo(row);
            RunTicks(2);
            rows[Child<Label>(*list.CellAt(row), "Text").Shown()] = row;
        }
        EXPECT_EQ(rows.contains("Privacy"), !server.empty());
        EXPECT_FALSE(rows.contains("Privacy and legal")) << "the row must be hidden if there are no legal documents";
        // Must stop the test on a mismatch, because the lookups below use the map's [] operator,
        // which would add a missing text with row 0 and click the wrong row.
        ASSERT_EQ(rows.contains("Report a problem"), !server.empty());
        if (server.empty())
            continue;
        // The loop above has left the list near its end, so this row may have no cell until the
        // list jumps back.
        list.JumpTo(rows["Report a problem"]);
        RunTicks(2);
        list.CellAt(rows["Report a problem"])->GetComponent<Button>()->Click();
        ModalDisplayer& modals = *PlayScene()->Menu().modalDisplayer;
        // No modal may be open while one is replaced by the next, so the pointer is checked before
        // the name on each try.
        const auto isAsked = [&](std::string_view name) {
            return WaitUntil([&] { return modals.DisplayedModal() && modals.DisplayedModal()->Owner().name == name; });
        };
        ASSERT_TRUE(isAsked("CreateAccountBugModal"));
        RunTicks(20);
        Click(Child<Button>(*modals.DisplayedModal(), "without"));
        EXPECT_TRUE(isAsked("ReportBugModal")) << "players must be able to report a problem without an account";
    }
    // The backend of the second pass is a local variable and ends with this function. The program
    // that uses it must be closed before that.
    Close();
}

TEST_F(MenuTest, CanBeUsedWithKeysOnly) {
    Open();
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(15);
    ASSERT_TRUE(menu->IsPulloutMenuDisplayed());
    EXPECT_TRUE(IsPaused());
    PressKey(SDL_SCANCODE_LEFT, 10);
    EXPECT_LT(MusicVolume(), 0.9f);
    // Goes from row 0, the music volume, past row 1, the volume of effects, to the row that opens
    // the languages. A new row above it would change the number of steps.
    for (int i = 0; i < 2; ++i)
        PressKey(SDL_SCANCODE_DOWN);
    PressKey(SDL_SCANCODE_RETURN);
    RunTicks(3);
    PressKey(SDL_SCANCODE_DOWN);
    PressKey(SDL_SCANCODE_RETURN);
    EXPECT_EQ(app->LanguageCode(), "es");
    // Choosing a language makes the page load again, so the key for going back is pressed only
    // after that.
    ASSERT_TRUE(WaitUntil([this] { return !menu->Menu().IsLoading(); }));
    PressKey(SDL_SCANCODE_BACKSPACE);
    EXPECT_EQ(menu->Menu().CurrentPageData()->name, "zbp_settings_page");
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(IsClosed());
    // The key that closed the menu must not have started the round. Only the next key, which moves
    // the player, may do so.
    EXPECT_FALSE(PlayScene()->Play().Game().Manager().IsRoundActive());
    PressKey(SDL_SCANCODE_RIGHT);
    EXPECT_TRUE(PlayScene()->Play().Game().Manager().IsRoundActive());

    // Kept in a variable, because Close ends the program whose settings hold it. After Open, the
    // value must come from what was saved.
    const float volume = MusicVolume();
    Close();
    Open();
    EXPECT_EQ(MusicVolume(), volume);
    EXPECT_EQ(app->LanguageCode(), "es");
}

TEST_F(MenuTest, OpensTheRequestedPageWhileItIsStillClosing) {
    Open();
    PressKey(SDL_SCANCODE_ESCAPE);
    RunTicks(15);
    // Nothing waits for the menu after this press. It already counts as not displayed but is still
    // moving out when the next page is requested.
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_FALSE(menu->IsPulloutMenuDisplayed());
    menu->DisplayPulloutMenu(ZBPageData::PlayPageData());
    RunTicks(15);
    EXPECT_EQ(menu->Menu().CurrentPageData(), ZBPageData::PlayPageData());
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(IsClosed());
}

TEST_F(MenuTest, OpensTheQuestsFromAnyLevel) {
    Open();
    menu->DisplayPulloutMenu(ZBPageData::PlayPageData());
    RunTicks(15);
    Child<Button>(*menu->Menu().Page().PageContent(), "quests").Click();
    ASSERT_TRUE(WaitUntil([this] { return menu->Modals().DisplayedModal() != nullptr; })) << ToastText();
    EXPECT_EQ(menu->Modals().DisplayedModal()->Owner().name, "QuestsModal");
}

TEST_F(MenuTest, ListsAllKeysOfALevel) {
    Open();
    menu->DisplayPulloutMenu(ZBPageData::KeysPageData());
    RunTicks(15);
    auto& list = Child<ScrollList>(*menu->Menu().Page().PageContent(), "list");
    std::string shown;
    // The visible part doesn't hold all rows, so the list is read from row 0 and again from row 6,
    // each time until a row has no cell. Rows may be read twice, which does no harm.
    for (const int first : {0, 6}) {
        list.JumpTo(first, 0);
        RunTicks(2);
        for (int row = first; list.CellAt(row); ++row)
            shown += Child<Label>(*list.CellAt(row), "value").Shown() + " ";
    }
    // A key counts as found if its letter occurs anywhere in the joined values, so neither order
    // nor repeats matter.
    for (const char key : std::string_view("WASDRKNHTLIQ"))
        EXPECT_NE(shown.find(key), shown.npos) << key << " in " << shown;
}

TEST_F(MenuTest, CanBeUsedWithAControllerOnly) {
    Open();
    DebugDevice controller;
    const auto press = [&](ControllerControl control) { PressOn(controller, control, 3); };
    // Lets the program notice the new controller before its first button is pressed.
    RunTicks(2);
    press(ControllerControl::Start);
    RunTicks(15);
    ASSERT_TRUE(menu->IsPulloutMenuDisplayed());
    press(ControllerControl::DPadRight);
    for (int i = 0; i < 3; ++i)
        press(ControllerControl::DPadDown);
    press(ControllerControl::Action1);
    RunTicks(10);
    press(ControllerControl::Action1);
    EXPECT_FALSE(app->Device().Settings().windowed);
    // The first press leaves the page with the window setting, and the second closes the menu.
    press(ControllerControl::Action2);
    press(ControllerControl::Action2);
    EXPECT_TRUE(IsClosed());

    press(ControllerControl::Start);
    RunTicks(15);
    std::vector<std::string> pages;
    // Goes on until the first page comes round again. With seven pages, the seventh press returns
    // to the first name and the list holds seven names. If the bumper gets stuck on a page, the
    // limit of 10 ends the loop and the count below fails.
    do {
        pages.push_back(menu->Menu().CurrentPageData()->name);
        press(ControllerControl::RightBumper);
        ASSERT_TRUE(WaitUntil([this] { return !menu->Menu().IsLoading(); }));
    } while (menu->Menu().CurrentPageData()->name != pages.front() && pages.size() < 10);
    EXPECT_EQ(pages.size(), 7) << "the bumper must also leave the search page, where a text field is selected";
    press(ControllerControl::Start);
    EXPECT_TRUE(IsClosed());
}

TEST_F(MenuTest, MenuButtonHasABadgeForNews) {
    Open();
    EXPECT_TRUE(app->Client<RemoteNotificationsManager>().NotificationBadges().empty())
        << "new players must not have a badge";
    Close();
    // The file is changed directly, so the program is closed first. The date lies so far ahead
    // that the news is newer than anything the player has seen, whenever the test runs.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE content SET json = json_set(json, '$.createdAt', '2999-01-01T00:00:00Z') WHERE kind = 'news'");
    Open();
    ASSERT_FALSE(app->Client<RemoteNotificationsManager>().NotificationBadges().empty());
    const SceneObject& button = *TransformExtensions::FindRecursive(menu->GetCanvas().Owner(), "menu_button");
    const auto badges = button.GetComponentsInChildren<KeyBadge>(true);
    ASSERT_EQ(badges.size(), 1U);
    EXPECT_EQ(badges[0]->GetComponent<Picture>()->GetColor(), MediaOf(*badges[0]).palette.errorColor);
}

TEST_F(MenuTest, WindowSettingsAreKeptAfterARestart) {
    Open();
    PressKey(SDL_SCANCODE_F11);
    Close();
    Open();
    EXPECT_TRUE(program->GetWindow().IsFullScreen());
    EXPECT_FALSE(app->Device().Settings().windowed);

    // Leaves full screen again, because the width that is checked below belongs to a window.
    PressKey(SDL_SCANCODE_F11);
    // Setting the fields alone doesn't change the window; the next call applies them. As no menu
    // is involved, the test also saves them itself.
    app->Device().Settings().resolution = {640, 360, 60};
    app->Device().ApplyGraphicsSettings();
    EXPECT_EQ(program->GetWindow().Width(), 640);
    UserDevice::Save();
    Close();
    Open();
    EXPECT_EQ(program->GetWindow().Width(), 640);
}

TEST_F(MenuTest, KeysCanBeReassigned) {
    Open();
    menu->DisplayPulloutMenu(ZBPageData::KeysPageData());
    RunTicks(20);
    constexpr int Right = 1;
    constexpr int Restart = 5;
    // Clicking a row makes it wait for a key, and the next key pressed is offered to that row. The
    // ticks between let the row begin to wait.
    const auto choose = [this](int row, SDL_Scancode wanted) {
        Child<ScrollList>(*menu->Menu().Page().PageContent(), "list").CellAt(row)->GetComponent<Button>()->Click();
        RunTicks(2);
        PressKey(wanted);
    };
    // A refused key leaves the row waiting, which its question mark shows. So the Escape below
    // ends the waiting and brings back D, instead of closing the menu.
    choose(Right, SDL_SCANCODE_RETURN);
    EXPECT_EQ(InRow<Label>(Right, "value").Source(), "?") << "Return can't be assigned, because it is used in menus";
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(menu->IsPulloutMenuDisplayed());
    EXPECT_EQ(InRow<Label>(Right, "value").Source(), "D");
    // R belongs to the row for restarting, so the two rows swap their keys: this one gets R and
    // the other gets D. No key is lost or used twice.
    choose(Right, SDL_SCANCODE_R);
    EXPECT_EQ(InRow<Label>(Right, "value").Source(), "R");
    EXPECT_EQ(InRow<Label>(Restart, "value").Source(), "D");
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(IsClosed());
    // If D still moved the player, it would start a round. That none is active shows that the key
    // has changed its meaning.
    PressKey(SDL_SCANCODE_D);
    RunTicks(40); // the new key restarts the level
    EXPECT_FALSE(PlayScene()->Play().Game().Manager().IsRoundActive());
    PressKey(SDL_SCANCODE_R);
    EXPECT_TRUE(PlayScene()->Play().Game().Manager().IsRoundActive());

    // After a restart, R must still move the player and thereby start the round, so the new keys
    // must have been saved.
    Close();
    Open();
    PressKey(SDL_SCANCODE_R);
    EXPECT_TRUE(PlayScene()->Play().Game().Manager().IsRoundActive());
}

TEST_F(MenuTest, ControllerCancelsAssigningAKey) {
    Open();
    DebugDevice controller;
    menu->DisplayPulloutMenu(ZBPageData::KeysPageData());
    RunTicks(20);
    constexpr int Up = 0;
    // The controller passes on its input only when it is updated, so each tick needs an update
    // before it.
    const auto press = [&](ControllerControl button) {
        controller.SetInput(button);
        for (int i = 0; i < 4; ++i) {
            controller.Update();
            RunTicks(1);
        }
    };
    press(ControllerControl::DPadDown);
    // Selects the row directly, so the test doesn't depend on which control the first press has
    // selected.
    menu->GetCanvas().Select(&Child<ScrollList>(*menu->Menu().Page().PageContent(), "list").CellAt(Up)->Owner());
    press(ControllerControl::Action1);
    ASSERT_EQ(InRow<Label>(Up, "value").Source(), "?");
    press(ControllerControl::Action2);
    EXPECT_EQ(InRow<Label>(Up, "value").Source(), "W");
    EXPECT_TRUE(menu->IsPulloutMenuDisplayed()) << "the press that cancels the assignment must not close the menu, too";
}

TEST_F(MenuTest, ChangedSettingsAreKeptAfterARestart) {
    Open();
    menu->DisplayPulloutMenu(ZBPageData::PerformancePageData());
    RunTicks(20);
    // The first value is read instead of assumed, and the restarted program must show its
    // opposite. Vibration is compared with false, so it has to be on at the start.
    const bool shakes = UserData::Current().screenShakeEnabled;
    InRow<Toggle>(1, "toggle").Click();
    InRow<Toggle>(2, "toggle").Click();
    EXPECT_FALSE(program->Devices().vibrationEnabled);
    RunTicks(20);
    Close();
    Open();
    EXPECT_EQ(UserData::Current().screenShakeEnabled, !shakes);
    EXPECT_FALSE(program->Devices().vibrationEnabled);
}

TEST_F(MenuTest, SearchFindsPlayersByPartOfTheirNames) {
    Open();
    const std::string name = "CloverField";
    CreateAccountRequest account;
    account.email = "clover@example.org";
    account.password = "burrow-42";
    account.usernameDisplay = name;
    account.signUpAge = 30;
    // Set by the callback once the backend answers. It stays false if the account is refused, and
    // then the wait below fails.
    bool exists = false;
    (void)app->Client<RemoteUserManager>().CreateAccount(
        account, nullptr,
        [&](const RequestSuccessInfo<User>* success, const RequestFailureInfo*) { exists = success != nullptr; });
    ASSERT_TRUE(WaitUntil([&] { return exists; }));
    menu->DisplayPulloutMenu(ZBPageData::SearchPageData());
    RunTicks(20);
    const Component& page = *menu->Menu().Page().PageContent();
    // The text is in lower case and from the middle of the name, so CloverField is found only if
    // the search ignores case and doesn't look at beginnings alone.
    Child<TextField>(page, "field").SetText("field");
    const ScrollList& list = Child<ScrollList>(page, "list");
    ASSERT_TRUE(WaitUntil([&] { return list.CellAt(0) != nullptr; }));
    EXPECT_NE(Child<Label>(*list.CellAt(0), "Text").Source().find(name), std::string::npos);
    Child<TextField>(page, "field").SetText("nobody is called that");
    EXPECT_TRUE(WaitUntil([&] { return list.Count() == 0; }));
    EXPECT_TRUE(Child<Element>(page, "nobody").IsActiveAndEnabled());

    Child<TextField>(page, "field").Focus();
    RunTicks(3);
    // The number of Escape presses depends on this. If the field weren't selected, the first press
    // would close the menu and the second would open it again.
    ASSERT_TRUE(Child<TextField>(page, "field").IsSelected());
    PressKey(SDL_SCANCODE_ESCAPE); // leaves the field
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(IsClosed());
}

TEST_F(MenuTest, ReopenedMenuRepeatsUnfinishedRequests) {
    Open();
    SceneObject& frame = *menu->Menu().Owner().Parent();
    // Switches off the object around the menu while a request is running, and switches it on after
    // 20 ticks. The answer may get lost meanwhile, so the menu must ask again.
    const auto closeAndOpen = [&] {
        frame.SetActive(false);
        RunTicks(20);
        frame.SetActive(true);
    };
    menu->DisplayPulloutMenu(ZBPageData::PlayPageData());
    // The request must still be running when the menu is hidden, or there would be nothing to
    // repeat.
    ASSERT_TRUE(WaitUntil([this] { return menu->Menu().IsLoading(); }));
    closeAndOpen();
    const ScrollList& realms = Child<ScrollList>(*menu->Menu().Page().PageContent(), "list");
    // Counted after reopening, so that only rows which arrive from now on can fulfil the wait.
    const int count = realms.Count();
    EXPECT_TRUE(WaitUntil([&] { return realms.Count() > count; }))
        << "the player's current realm must open in the list";

    menu->DisplayPulloutMenu(ZBPageData::SearchPageData());
    RunTicks(2);
    const Component& page = *menu->Menu().Page().PageContent();
    Child<TextField>(page, "field").SetText(""); // removes the text of the last search
    RunTicks(20);
    Child<TextField>(page, "field").SetText("nobody");
    const ScrollList& players = Child<ScrollList>(page, "list");
    // The cover over the list shows that the search is still running, which is the moment to
    // interrupt it.
    ASSERT_TRUE(WaitUntil([&] { return ActivityView::IsCovered(players); }));
    closeAndOpen();
    // Source is the key of the text and not its translation, so this holds in every language.
    EXPECT_TRUE(WaitUntil([&] { return Child<Label>(page, "nobody/Text").Source() == "Search/NO_RESULTS"; }));
    EXPECT_FALSE(ActivityView::IsCovered(players));
}

TEST_F(MenuTest, RetryButtonRepeatsAFailedRequest) {
    Open();
    const std::string backend = ServerContext::Instance().url;
    for (const PulloutPageData* page : {PulloutPageData::Find("notifications_page"), ZBPageData::ItemsPageData()}) {
        // Points to a port of this computer where no server is expected, so that requests fail
        // without leaving the machine. The second pass sets it again, because the first has
        // restored the right address.
        ServerContext::Instance().url = "http://127.0.0.1:1";
        menu->DisplayPulloutMenu(page);
        RunTicks(20);
        ASSERT_TRUE(WaitUntil([this] { return !menu->Menu().IsLoading(); }));
        RunTicks(2);
        const ScrollList& list = Child<ScrollList>(*menu->Menu().Page().PageContent(), "list");
        // The button for retrying is in the last row: with 4 rows, it is in row 3. The list must
        // grow beyond this count once the request succeeds.
        const int count = list.Count();
        // Must come before the button is used, or the repeated request would fail as well.
        ServerContext::Instance().url = backend;
        InRow<Button>(count - 1, "Button").onClick.Raise();
        EXPECT_TRUE(WaitUntil([&] { return list.Count() > count; })) << page->name;
    }
}

TEST_F(MenuTest, OffersToRetryWithoutInternet) {
    Open();
    const std::string backend = ServerContext::Instance().url;
    ServerContext::Instance().url = "http://127.0.0.1:1";
    menu->DisplayPulloutMenu(PulloutPageData::Find("hints_page"));
    ASSERT_TRUE(WaitUntil([this] { return menu->Modals().DisplayedModal() != nullptr; }));
    // The connection is restored while the modal is open, so that the retry started by the space
    // key can succeed.
    ServerContext::Instance().url = backend;
    RunTicks(20);
    PressKey(SDL_SCANCODE_SPACE);
    const auto& products = Child<Element>(*menu->Menu().Page().PageContent(), "products");
    EXPECT_TRUE(WaitUntil([&] { return !products.Owner().Children().empty(); }));
}

TEST_F(MenuTest, ReleasesTheKeysIfItOpensDuringATransition) {
    Open();
    const auto next = app->Navigator().PlayKingdomLobby();
    // The menu must open in the middle of the transition, so the test waits for its start here and
    // for its end below.
    ASSERT_TRUE(WaitUntil([this] { return app->Transitioner().IsTransitioning(); }));
    menu->DisplayPulloutMenu();
    ASSERT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning(); }));
    EXPECT_TRUE(interface->Keys().IsActive(KeyListenerLayer::Base));
}

TEST(LevelLinkTest, FindsTheTokenInPastedText) {
    // Pairs of pasted text and expected token, where an empty token means that none may be found.
    // Tokens have six characters and are returned in capitals, without the spaces, address or
    // query around them. Links for another purpose, and texts that are too long or too short, give
    // none.
    constexpr std::pair<const char*, const char*> Cases[] = {
        {"abc123", "ABC123"},
        {" ABC123\n", "ABC123"},
        {"http://127.0.0.1:8080/l/abc123", "ABC123"},
        {"https://example.org/l/abc123?from=a", "ABC123"},
        {"warren://play/abc123", "ABC123"},
        {"warren://redeemCode/abc123", ""},
        {"abc1234", ""},
        {"abc", ""},
        {"https://example.org", ""},
        {"", ""},
    };
    for (const auto& [text, token] : Cases)
        EXPECT_EQ(LevelLink::ReadSharingToken(text).value_or(""), token) << text;
}

TEST_F(MenuTest, CanBeDraggedOffTheScreenWithAllItsParts) {
    // The size must be set before Open, because the window is created when the program starts.
    width = 1280;
    height = 720;
    Open();
    menu->DisplayPulloutMenu();
    RunTicks(20);
    // These options aren't inside the menu but beside it, under an object two levels above. They
    // must still follow when the menu is dragged.
    const auto& quit =
        Child<Element>(*menu->Menu().Owner().Parent()->Parent()->GetComponent<Element>(), "quit_options");
    MoveMouse({300, 300});
    Mouse(SDL_MOUSEBUTTONDOWN, {300, 300});
    // Moves in steps of 40 from 260 to 20, as a real drag would, and the button is released at the
    // same place. The options are checked before that, while the menu is still held.
    for (int x = 260; x > 0; x -= 40)
        MoveMouse({static_cast<float>(x), 300});
    EXPECT_LT(quit.RectOnCanvas().x, -100);
    Mouse(SDL_MOUSEBUTTONUP, {20, 300});
    EXPECT_TRUE(IsClosed());
    menu->DisplayPulloutMenu();
    RunTicks(20);
    // Opening again must also undo the shift that the drag has left.
    EXPECT_GE(quit.RectOnCanvas().x, 0);
}

TEST_F(MenuTest, CanBeUsedWithTheMouseOnly) {
    width = 380;
    height = 736;
    Open();
    // In this narrow window, the click lands at 345, 701, which is 35 pixels from two edges, on
    // the button that opens the menu.
    ClickAt(Vector2{static_cast<float>(width), static_cast<float>(height)} - Vector2{35, 35});
    RunTicks(15);
    ASSERT_TRUE(menu->IsPulloutMenuDisplayed());
    // Clicks halfway along the slider. The tolerance allows for a click that doesn't hit the exact
    // middle of its range.
    Click(InRow<Slider>(1, "slider"), 0.5f);
    EXPECT_NEAR(app->Device().Settings().fxVolume, 0.5f, 0.05f);
    // Clicks at 370, 300, close to the edge and beside the menu, which must close it.
    ClickAt({static_cast<float>(width) - 10, 300});
    EXPECT_TRUE(IsClosed());
}

} // namespace
} // namespace warren
