// Opens links into the game. Checks what the program remembers until its next start, too.

#include "AppFixture.h"

#include "backend/HttpCache.h"
#include "backend/OwnMachine.h"
#include "backend/RemoteObjectManagerAsync.h"
#include "backend/Worker.h"
#include "backend/records/UserData.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/RecordJson.h"
#include "server/HttpServer.h"
#include "server/LocalBackend.h"
#include "shell/links/DeepLinks.h"
#include "shell/links/DesktopEntry.h"
#include "shell/links/SingleInstance.h"
#include "shell/loading/SceneName.h"
#include "shell/menu/ZBPageData.h"
#include "shell/modals/SystemModals.h"
#include "shell/session/AccountWatch.h"
#include "shell/session/LevelLoadMarker.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/ScrollList.h"
#include "ui/TextField.h"
#include "ui/pullout/PulloutPage.h"

#include <SDL2/SDL.h>
#include <atomic>
#include <future>

namespace warren {
namespace {

// Runs the game against a server with a data folder of its own. The server starts in StartWith and
// not earlier, so a test can first change the settings or put data into that folder.
struct LinkTest : AppTest {
    LocalBackend::Settings settings;
    std::optional<LocalBackend> backend;

    LinkTest() { settings.data.folder = folder.Path() / "theirs"; }

    // Replaces the server of an earlier start, so changed settings take effect. The game must be
    // closed by then.
    void StartWith(const std::string& link) {
        backend.emplace(settings);
        Start(backend->Url(), link);
    }
    // Closes the game here, because the server is a member of this class and would be gone before
    // the destructor of AppTest runs.
    ~LinkTest() override { Close(); }
};

TEST_F(LinkTest, WebsiteLinksOpenScenesOfTheGame) {
    // The conversion compares links with this address. Links to the same host become short even
    // with another scheme, those to another host name their server, and pages that aren't part of
    // the game stay as they are.
    ServerContext::Instance().url = "http://192.168.1.5:8080";
    const std::pair<const char*, const char*> cases[] = {
        {"http://192.168.1.5:8080/l/abc", "warren://play/abc"},
        {"https://192.168.1.5:8080/g/XYZ", "warren://redeemCode/XYZ"},
        {"https://example.com/l/abc", "warren://play/abc?server=https://example.com"},
        {"https://example.com/about", "https://example.com/about"},
        {"warren://kingdomPlay", "warren://kingdomPlay"},
    };
    for (const auto& [page, link] : cases)
        EXPECT_EQ(DeepLinks::ConvertWebLinkToDeepLink(page), link);
}

TEST_F(LinkTest, GiftLinkIsRedeemedAtTheStart) {
    // Writes the code into the data folder before the server on that folder starts. The gift is
    // five hints, hence the 5 that the message must contain.
    const std::string code = Backend(settings.data).CreateGiftCode("hint_5");
    StartWith("warren://redeemCode/" + code);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_TRUE(WaitUntil([this] { return !ToastText().empty(); }));
    EXPECT_NE(ToastText().find('5'), std::string::npos) << ToastText();
    // Whoever knows the code can redeem it, so it must not appear in the log.
    for (const LogEntry& entry : Logger::GetPopulatedLogEntries())
        EXPECT_EQ(entry.message.find(code), std::string::npos) << entry.message;
}

TEST_F(LinkTest, GiftCodeCanBeTypedInTheSettings) {
    const std::string code = Backend(settings.data).CreateGiftCode("hint_5");
    StartWith("");
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    PlayScene()->DisplayPulloutMenu(ZBPageData::ZBPSettingsPageData());
    RunTicks(20);
    ScrollList& list = Child<ScrollList>(*PlayScene()->Menu().Page().PageContent(), "list");
    // Counts from the end, so rows can be added above without a change here. With eight rows this
    // is row 6.
    const int row = list.Count() - 2; // the rabbit is the last row
    list.JumpTo(row);
    RunTicks(2);
    auto& field = Child<TextField>(*list.CellAt(row), "Entry");
    const int32_t before = UserData::Current().inventory.hint;
    // Types and clicks like a player. The button is looked up again for each call, but the field
    // is the same throughout, so the row must stay in place during the test.
    const auto redeem = [&](const std::string& text) {
        field.SetText(text);
        Child<Button>(*list.CellAt(row), "Button").Click();
    };
    redeem(code + "X");
    EXPECT_TRUE(WaitUntil([this] { return PlayScene()->Menu().Page().Toast().IsDisplayedOrDisplaying(); }));
    EXPECT_EQ(field.Text(), code + "X") << "an invalid code must stay in the field, so that the player can correct it";

    // The player goes to another window to copy the code. Afterwards the field must still be selected.
    Click(field);
    int newsCount = 0;
    // Counts the news of the account, which the return to the window brings. The subscription must
    // be kept in a variable for as long as it should count.
    const Subscription news = app->Client<AccountWatch>().onNews.Add([&] { ++newsCount; });
    for (const Uint8 change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED}) {
        SDL_Event event = EventOf(SDL_WINDOWEVENT);
        event.window.event = change;
        SDL_PushEvent(&event);
        RunTicks(2);
    }
    // Waits for the news before looking at the field: a check made earlier would pass even if the
    // news took the selection away.
    ASSERT_TRUE(WaitUntil([&] { return newsCount > 0; }));
    RunTicks(2);
    EXPECT_TRUE(field.IsSelected());

    // Now the valid code: it must leave the field, and add exactly its five hints to the number
    // from before.
    redeem(code);
    EXPECT_TRUE(WaitUntil([&] { return field.Text().empty(); }));
    EXPECT_EQ(UserData::Current().inventory.hint, before + 5);
}

TEST_F(LinkTest, InvalidLinkOpensTheLobbyWithAMessage) {
    // The links lack a level, lack a code, have a foreign scheme, and name a level that the server
    // doesn't have. Each is tried with a new game and a new server.
    for (const char* link : {"warren://play/", "warren://redeemCode/", "ftp://example.com", "warren://play/nobody"}) {
        StartWith(link);
        // A toast or the modal will do, since the answer differs by link. The steps below apply to
        // the modal alone.
        ASSERT_TRUE(WaitUntil([this] { return Message() == "LevelRemovedModal" || !ToastText().empty(); })) << link;
        EXPECT_EQ(app->Transitioner().SceneName(), SceneName::KingdomLobby) << link;
        if (!Message().empty()) {
            RunTicks(200); // the message must stay open while the player reads it
            PressKey(SDL_SCANCODE_SPACE);
            EXPECT_TRUE(WaitUntil([this] { return Message().empty(); })) << "a key press must close the message";
        }
        Close();
        // The server goes after the game, so that the game can still reach it while it closes.
        backend.reset();
    }
}

TEST_F(LinkTest, LevelIsPausedUnderTheLevelRemovedMessage) {
    StartWith({});
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    app->Links().OnDeepLinkActivated("warren://play/nobody");
    ASSERT_TRUE(WaitUntil([this] { return Message() == "LevelRemovedModal"; }));
    const GameplayManager& level = PlayScene()->Play().Game().Manager();
    EXPECT_TRUE(level.IsPaused());
    RunTicks(30);
    PressKey(SDL_SCANCODE_SPACE);
    EXPECT_TRUE(WaitUntil([&level] { return !level.IsPaused(); }));

    // There may be another modal under the message.
    ModalDisplayer& modals = PlayScene()->Modals();
    // Puts a modal over the level first; the message from the link then opens on top of it.
    modals.DisplayModal(modals.Create("modal"));
    app->Links().OnDeepLinkActivated("warren://play/nobody");
    ASSERT_TRUE(WaitUntil([this] { return Message() == "LevelRemovedModal"; }));
    RunTicks(10);
    // Space closes the message, but the level must stay paused for the modal beneath. Escape
    // closes that one too, and only then does the level go on.
    PressKey(SDL_SCANCODE_SPACE);
    RunTicks(30);
    EXPECT_TRUE(level.IsPaused());
    PressKey(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(WaitUntil([&level] { return !level.IsPaused(); }));
}

// Fails with a full disk, which can happen in any scene.
Task<std::optional<BlockingError>> MeetFullDisk() {
    // The co_return makes this a coroutine, so it fails in the way of a real step of loading. The
    // error carries the name of the modal to show.
    co_return BlockingError{"OutOfDiskSpaceModal"};
}

// When a link opens another scene, some messages close and others stay. Those that stay must keep getting the keys.
TEST_F(LinkTest, MessageClosesWithItsSceneOrKeepsTheKeys) {
    StartWith({});
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    app->Links().OnDeepLinkActivated("warren://play/nobody");
    ASSERT_TRUE(WaitUntil([this] { return Message() == "LevelRemovedModal"; }));
    // Waits for the end of the transition as well as for the name, because the keys are of
    // interest once the new scene is in use.
    const auto go = [this](const char* link, std::string_view scene) {
        app->Links().OnDeepLinkActivated(link);
        EXPECT_TRUE(WaitUntil([&] {
            return app->Transitioner().SceneName() == scene && !app->Transitioner().IsTransitioning();
        })) << link;
    };
    // The message about the removed level belongs to the level's scene, so it must close with it.
    go("warren://kingdomLobby", SceneName::KingdomLobby);
    EXPECT_EQ(Message(), "");

    int attempts = 0;
    // The step fails in each attempt, so the message can't go away by itself, and attempts shows
    // when it is tried again.
    app->Transitioner().StartRoutine(app->Modals().UntilItWorks([&attempts] {
        ++attempts;
        return MeetFullDisk();
    }));
    ASSERT_TRUE(WaitUntil([this] { return !Message().empty(); }));
    go("warren://kingdomPlay", SceneName::KingdomPlay);
    // Read after the change of scene, so that the difference comes from the key press alone.
    const int before = attempts;
    PressKey(SDL_SCANCODE_SPACE);
    // Nothing waits here: the key must have reached the message by the time PressKey returns.
    EXPECT_EQ(attempts, before + 1);
}

// The response with a large level has arrived, but another thread is still decompressing it.
TEST_F(LinkTest, ClosingTheWindowCancelsTheTransition) {
    StartWith({});
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // This job occupies the worker until hasTime is set, so the unpacking of the level has to wait
    // behind it.
    std::promise<void> hasTime;
    (void)Worker::Instance().Run<bool>([&hasTime] {
        hasTime.get_future().wait();
        return true;
    });
    OutgoingResponse level;
    // 64 << 10 are 65536 characters. Being random, they compress badly, and the response stays
    // large.
    level.json = ToJson(StringExtensions::RandomAlphaNumericString(64 << 10));
    // Atomic, because the server sets it from another thread while the test reads it.
    std::atomic<bool> hasAnswered = false;
    // Declared after the response and the flag, which its handler refers to, and so destroyed
    // before them.
    const HttpServer server({}, [&](const IncomingRequest&) {
        hasAnswered = true;
        return level;
    });
    ServerContext::Instance().url = "http://127.0.0.1:" + std::to_string(server.Port());
    app->Links().OnDeepLinkActivated("warren://play/abc");
    ASSERT_TRUE(WaitUntil([&hasAnswered] { return hasAnswered.load(); }));
    // Sets the worker free while Close below is still waiting or already done. The future from
    // std::async waits in its destructor, and it is destroyed before hasTime, so the promise
    // outlives its use.
    const auto unpacking = std::async(std::launch::async, [&hasTime] {
        std::this_thread::sleep_for(std::chrono::milliseconds(700)); // longer than the game waits when it quits
        hasTime.set_value();
    });
    Close();
}

TEST_F(LinkTest, SecondStartForwardsItsLinkToTheRunningGame) {
    // An optional, so that the first instance can end in the middle of the test.
    std::optional<SingleInstance> first(std::in_place);
    ASSERT_TRUE(first->IsFirst());
    EXPECT_EQ(first->TakeLink(), std::nullopt);
    {
        // This instance ends before its links are taken, so they must outlive the program that
        // sent them.
        const SingleInstance second;
        ASSERT_FALSE(second.IsFirst());
        second.HandOver("warren://play/abc");
        second.HandOver("");
    }
    // Links arrive in the order they were sent. An empty text means a start without a link, which
    // differs from nullopt, when there was no other start.
    EXPECT_EQ(first->TakeLink(), "warren://play/abc");
    EXPECT_EQ(first->TakeLink(), "");
    EXPECT_EQ(first->TakeLink(), std::nullopt);
    // Once the first instance has ended, the next one must be able to take its place.
    first.reset();
    EXPECT_TRUE(SingleInstance().IsFirst());
}

TEST_F(LinkTest, DesktopEntryEscapesThePathOfTheProgram) {
    // Two rules apply one after the other. Quoting puts a backslash before the quote, the dollar
    // and the backslash; then each backslash is doubled for the file. One backslash thus becomes
    // four, and a dollar gets two before it. A percent sign is doubled, because a single one
    // begins a code such as %u.
    const std::string text = DesktopEntry::TextFor(R"(/my "100%" \games/$HOME)", {"--server", "http://a:1"});
    EXPECT_NE(text.find(R"(Exec="/my \\"100%%\\" \\\\games/\\$HOME" "--server" "http://a:1" %u)"), std::string::npos)
        << text;
    EXPECT_NE(text.find("MimeType=x-scheme-handler/warren;"), std::string::npos) << text;
}

TEST_F(LinkTest, InvitationLinkNamesThePlayersServer) {
    // The size must be set before the start, which opens the window.
    width = 380;
    height = 736;
    StartWith({});
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    PlayScene()->DisplayPulloutMenu(ZBPageData::SearchPageData());
    RunTicks(20);
    Click(Child<Button>(*PlayScene()->Menu().Page().PageContent(), "invite"));
    // SDL hands over memory that the caller must free, so the text is copied into a string first.
    char* copied = SDL_GetClipboardText();
    const std::string link = copied;
    SDL_free(copied);
    // The link must have the address that ReachableAddress makes of the server's, because guests
    // open it on other machines.
    EXPECT_EQ(link, OwnMachine::ReachableAddress(backend->Url()) + "/join");
}

TEST_F(LinkTest, LevelThatCrashedTheProgramIsReportedOnce) {
    std::vector<std::string> reports;
    StartWith({});
    // Leaves the mark of a level that was being loaded, as if the program had ended during it.
    LevelLoadMarker::Set("forest_1");
    // The first restart reports the level. The second must not do so again: the list is shared by
    // both rounds and must still hold one entry.
    for (int i = 0; i < 2; ++i) {
        Close();
        Start(backend->Url());
        const auto subscription = RemoteObjectManagerAsync::OnRequestCreated().Add([&](const WebRequest& request) {
            if (request.url.ends_with("/bugReports/levelCrash"))
                reports.push_back(request.url);
        });
        const SceneTransitioner& scenes = app->Transitioner();
        ASSERT_TRUE(WaitUntil([&scenes] { return scenes.SceneName() == SceneName::KingdomLobby; }))
            << "the game must open the lobby, because the level could crash it again";
        ASSERT_TRUE(WaitUntil([&scenes] { return !scenes.IsTransitioning(); }));
        EXPECT_EQ(reports.size(), 1U);
    }
}

TEST_F(LinkTest, ShowsMaintenanceTimeAndThenFetchesTheConfiguration) {
    settings.data.maintenanceMinutes = 15;
    StartWith({});
    // Gives an empty text while no modal is open, so it can be asked from the first tick on.
    const auto description = [this] {
        const Modal* modal = app->Modals().Displayer().DisplayedModal();
        return modal ? modal->DescriptionText().Shown() : std::string();
    };
    EXPECT_TRUE(WaitUntil([&] { return description().find("15") != std::string::npos; })) << description();
    Close();

    // The new value reaches the server through StartWith, which builds it again from the settings.
    settings.data.maintenanceMinutes = 0;
    StartWith({});
    // Remembered before the configuration arrives, which must change neither the server's address
    // nor the environment.
    const std::string url = ServerContext::Instance().url;
    EXPECT_TRUE(WaitUntil(
        [] { return HttpCache::Instance().GetCachedResponseString("/cdn/warren/remote_config.json") != nullptr; }));
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(ServerContext::Instance().url, url);
    EXPECT_EQ(app->GetConfig().environment, Env::FromDefines());
}

} // namespace
} // namespace warren
