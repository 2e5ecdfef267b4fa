// From the start of the program to the first move, with everything that can happen in between.

#include "AppFixture.h"
#include "AuthorsMoves.h"
#include "InProject.h"
#include "client/TestClient.h"

#include "app/lobbies/KingdomLobbyScene.h"
#include "app/menu/account/LoginPageContent.h"
#include "backend/HttpCache.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "engine/Files.h"
#include "engine/RecordFile.h"
#include "server/Database.h"
#include "server/HttpServer.h"
#include "server/LocalBackend.h"
#include "shell/OwnBackend.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/NotificationPolling.h"

namespace warren {
namespace {

// Takes the app from Start() to a level that can be played, and through what may come in between:
// a backend that is away or answers nonsense, a window in the background, an open menu or an
// unusable data folder. Several tests call Close() and Start() again to see what was really
// stored. Where the backend has to disappear and return, the test owns it and brings it back with
// the same folder and port, because the app keeps using the address it was started with.
struct StartTest : AppTest {
    // Port 0 lets the system choose a free one, which Port() then reports. A restart passes that
    // number, so that the app finds the backend at the old address.
    static LocalBackend::Settings BackendIn(const std::filesystem::path& folder, int port = 0) {
        LocalBackend::Settings settings;
        settings.data.folder = folder;
        settings.http.port = port;
        return settings;
    }

    // Replays the moves that the level file contains as its validation. They fit only the first
    // level, so that level must be the current one. The caller decides through isSeen when the win
    // has become visible.
    void WinFirstLevel(const std::function<bool()>& isSeen) {
        const auto shipped = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
        ASSERT_TRUE(shipped) << shipped.Error();
        EXPECT_TRUE(PlayLikeItsAuthor(
            PlayScene()->Play().Game(), *shipped->validation->replay->GetReplay(), [this] { return RunFrame(); },
            isSeen));
    }

    // Asks for the stored record of the level. A failed request counts as not won, so the method
    // can be polled until the backend answers.
    bool IsFirstLevelWon() {
        const auto played = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
        return played.success && !played.success->responseObject.userLevelData->wonAt.empty();
    }
};

TEST_F(StartTest, LeadsToTheFirstMoveAndLaterToTheLastLevel) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(PlayScene()->LevelId(), KingdomContext::Instance().GetFirstKingdomLevelId());

    // The win is seen once the scene has moved on to another level.
    WinFirstLevel([this] { return PlayScene()->LevelId() != "forest_1"; });
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(PlayScene()->LevelId(), "forest_2");

    // The second start has to take the progress from what was stored, since the first app is gone.
    Close();
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(PlayScene()->LevelId(), "forest_2");
    EXPECT_TRUE(IsFirstLevelWon());
}

TEST_F(StartTest, EachSceneHasItsMusic) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(program->Sound().Music(), "music_forest");
    // Waits for the response and then for the end of the transition, because until then the music
    // may still be that of the previous scene.
    const auto musicAfter = [this](const Task<RequestResult<PlayLevelResponse>>& opening) {
        EXPECT_TRUE(Await(opening).success);
        EXPECT_TRUE(WaitUntil([this] { return !app->Transitioner().IsTransitioning(); }));
        return program->Sound().Music();
    };
    EXPECT_EQ(musicAfter(app->Navigator().PlayKingdomLevel("sink_or_swim")), "music_forest_2");
    EXPECT_EQ(musicAfter(app->Navigator().PlayKingdomLevel("mind_blowing")), "music_hell_3");
    EXPECT_EQ(musicAfter(app->Navigator().PlayKingdomLobby()), "music_lobby");
}

TEST_F(StartTest, LoginLeavesTheLevelEvenWithoutTheBackend) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The reference turns false when the scene is destroyed, which shows that the level was really
    // left.
    const Ref<KingdomPlayScene> left = PlayScene();
    // The address changes before the event is raised, so whatever the login sets off finds no
    // backend.
    ServerContext::Instance().url = "http://127.0.0.1:1";
    LoginPageContent::OnLoginComplete().Raise(ZBPLoginResponse());
    EXPECT_TRUE(WaitUntil([&] { return !left && !app->Transitioner().IsTransitioning(); }));
}

// Stays at 50 percent, so a transition that waits for it can end only through the timeout.
struct NeverReady final : Component, ISceneReadyProvider {
    float PercentComplete() const override { return 0.5f; }
};

TEST_F(StartTest, LobbyReplacesASceneThatNeverGetsReady) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    SceneTransitioner& transitioner = app->Transitioner();
    transitioner.AddScene("StuckScene", [](Scene& scene) { scene.Create("stuck").AddComponent<NeverReady>(); });
    // Set before the transition starts, and short so that the test need not sit through the usual
    // time.
    transitioner.timeoutInSeconds = 0.5f;
    transitioner.TransitionToScene("StuckScene");
    EXPECT_TRUE(WaitUntil([&transitioner] {
        return transitioner.SceneName() == SceneName::KingdomLobby && !transitioner.IsTransitioning();
    }));
}

TEST_F(StartTest, ShippedResponsesAreConfirmedInsteadOfDownloaded) {
    Start();
    // Read right after Start(), before the test has run any ticks, so this is the shipped response
    // and not a downloaded one.
    const auto shipped = HttpCache::Instance().GetCachedResponseString("/referenceData/v2");
    ASSERT_TRUE(shipped);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(HttpCache::Instance().GetCachedResponseString("/referenceData/v2"), shipped);
    EXPECT_TRUE(
        HttpCache::Instance().GetCachedResponseString("/levels/" + KingdomContext::Instance().kingdomIndex.level));

    SDL_Event minimized{.type = SDL_WINDOWEVENT};
    minimized.window.event = SDL_WINDOWEVENT_MINIMIZED;
    // The file is removed before the event is pushed. If it exists again afterwards, minimizing
    // the window must have written it.
    std::filesystem::remove(folder.Path() / "cache");
    SDL_PushEvent(&minimized);
    EXPECT_TRUE(WaitUntil([this] { return std::filesystem::exists(folder.Path() / "cache"); }));
}

TEST_F(StartTest, PausesWithoutSoundOrRequestsInTheBackground) {
    const auto turn = [this](Uint8 change) {
        SDL_Event event = EventOf(SDL_WINDOWEVENT);
        event.window.event = change;
        SDL_PushEvent(&event);
        RunTicks(3);
    };
    Start();
    // The focus is lost while the level is still loading, so the pause has to be applied when the
    // level begins.
    turn(SDL_WINDOWEVENT_FOCUS_LOST);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    const GameplayManager& level = PlayScene()->Play().Game().Manager();
    RunTicks(20);
    EXPECT_TRUE(level.IsPaused()) << "a level that starts in the background must be paused";
    turn(SDL_WINDOWEVENT_FOCUS_GAINED);
    int count = 0;
    // Counts the requests for the badges, which stand for the regular polling.
    const Subscription subscription = RemoteObjectManagerAsync::OnRequestCreated().Add(
        [&](const WebRequest& request) { count += request.url.ends_with("/notifications/badges") ? 1 : 0; });
    program->GetScene().Find<NotificationPolling>()->notificationCheckInterval = 1;
    // If each return to the window started another round of polling beside the old one, the count
    // below would be several times too high.
    for (int i = 0; i < 4; ++i) {
        turn(SDL_WINDOWEVENT_MINIMIZED);
        turn(SDL_WINDOWEVENT_RESTORED);
    }
    // Drops the requests made during the changes, so that only the steady rhythm is measured.
    count = 0;
    RunTicks(100); // three seconds
    // One request per second gives about three in three seconds, with one more or less depending
    // on where the period begins.
    EXPECT_GE(count, 2);
    EXPECT_LE(count, 4);
    EXPECT_FALSE(level.IsPaused());
    EXPECT_FALSE(program->Sound().IsMuted());
    turn(SDL_WINDOWEVENT_FOCUS_LOST); // the player reads an e-mail in another window
    // The time is recorded when the focus is lost. The operator gives 0 for a missing scene, which
    // the next line rules out.
    const int32_t secondsPlayed = UserAppSession::Current()->timeBySceneName["KingdomPlayScene"];
    EXPECT_GT(secondsPlayed, 0);
    count = 0;
    RunTicks(100);
    EXPECT_EQ(count, 0);
    EXPECT_TRUE(level.IsPaused());
    EXPECT_TRUE(program->Sound().IsMuted());
    turn(SDL_WINDOWEVENT_FOCUS_GAINED);
    EXPECT_FALSE(level.IsPaused());
    EXPECT_FALSE(program->Sound().IsMuted());
    turn(SDL_WINDOWEVENT_FOCUS_LOST);
    // The window had the focus for only a few ticks in between. Had the three seconds in the
    // background counted, the number would be higher.
    EXPECT_EQ(UserAppSession::Current()->timeBySceneName["KingdomPlayScene"], secondsPlayed);
}

TEST_F(StartTest, LevelIsPausedWhileTheMenuIsOpen) {
    const auto press = [this](SDL_Scancode key) {
        for (const bool isDown : {true, false}) {
            PushKey(key, isDown);
            // Two ticks are enough for the key to be noticed, and the twelve after its release
            // cover the movement of the menu.
            RunTicks(isDown ? 2 : 12); // until the menu has opened or closed
        }
    };
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    RunTicks(40);
    GameplayManager& level = PlayScene()->Play().Game().Manager();
    press(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(level.IsPaused());
    // The same key starts the round further below. Here the open menu must keep it from the level.
    press(SDL_SCANCODE_DOWN);
    EXPECT_FALSE(level.IsRoundActive());
    press(SDL_SCANCODE_ESCAPE);
    EXPECT_FALSE(level.IsPaused());
    press(SDL_SCANCODE_DOWN);
    EXPECT_TRUE(level.IsRoundActive());
}

TEST_F(StartTest, KeepsWinsWhileTheBackendIsAway) {
    // Held in an optional so that the test can shut the backend down and start it again at will.
    std::optional<LocalBackend> backend(std::in_place, BackendIn(folder.Path() / "theirs"));
    const int port = backend->Port();
    Start(backend->Url());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    backend.reset();
    // CanPlay() is part of the condition because the next level has to open without a backend as
    // well.
    WinFirstLevel([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; });
    Close();

    // Nothing listens on this port yet, so the app ends up in the lobby and has to wait there.
    Start("http://127.0.0.1:" + std::to_string(port));
    ASSERT_TRUE(WaitUntil([this] {
        return app->Transitioner().SceneName() == SceneName::KingdomLobby && !app->Transitioner().IsTransitioning();
    })) << Message();
    EXPECT_EQ(ToastText(), "No connection. Once it's back, the game goes on by itself.");

    LocalBackend::Settings maintained = BackendIn(folder.Path() / "theirs", port);
    maintained.data.maintenanceMinutes = 3;
    backend.emplace(maintained);
    EXPECT_TRUE(WaitUntil([this] { return ToastText().starts_with("We are tidying up"); })) << ToastText();
    // emplace() destroys the old backend before it builds the new one, so the port is free again.
    // From here on the app must recover without a click.
    backend.emplace(BackendIn(folder.Path() / "theirs", port));
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The win was made offline and reaches the backend some time after the connection is back,
    // hence the polling.
    EXPECT_TRUE(WaitUntil([this] { return IsFirstLevelWon(); }));
}

// Whether the test leaves out this page, because clicking everything there would change settings that it relies on.
bool IsPassedOver(const PulloutPageData& page) {
    return page.name == "graphics_page" || page.name == "keys_page" || page.name == "privacy_page";
}

// Collects the active buttons below the object, a parent before its children. The object itself is
// not examined. The fixed order lets a caller find the same button again by its index after the
// page was reopened.
std::vector<Button*> ButtonsOn(const SceneObject& object) {
    std::vector<Button*> buttons;
    for (const auto& child : object.Children()) {
        if (auto* button = child->GetComponent<Button>(); button && child->IsActiveInHierarchy())
            buttons.push_back(button);
        std::ranges::move(ButtonsOn(*child), std::back_inserter(buttons));
    }
    return buttons;
}

TEST_F(StartTest, AccountIsLoggedInAgainOnceTheBackendIsBack) {
    const std::filesystem::path theirs = folder.Path() / "theirs";
    std::optional<LocalBackend> backend(std::in_place, BackendIn(theirs));
    const int port = backend->Port();
    const std::string url = backend->Url();
    // The account is created by another client, so the app has to log in to it like a player who
    // signed up elsewhere.
    TestClient browser(port);
    browser.LogInAsGuest();
    const std::string ada = browser.SignUp("ada@example.org", theirs);
    Start(url);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    ASSERT_TRUE(Await(app->Client<RemoteUserManager>().Login("ada@example.org", "correct horse", nullptr)).success);
    Close();
    backend.reset();

    Start(url);
    const auto lobby = [this] { return program->GetScene().Find<KingdomLobbyScene>(); };
    ASSERT_TRUE(WaitUntil([&] { return lobby() && !app->Transitioner().IsTransitioning(); })) << Message();
    lobby()->DisplayPulloutMenu();
    RunTicks(20);
    PulloutMenu& menu = lobby()->Menu();
    // Serves as the list of pages still to visit and of those already found. It grows during the
    // loop, which therefore uses an index: push_back() could invalidate an iterator.
    std::vector<const PulloutPageData*> pages = {menu.CurrentPageData()};
    for (size_t at = 0; at < pages.size(); ++at) {
        // Opens the page again before each click and collects its buttons anew, because the
        // previous click may have led elsewhere and left the old pointers invalid.
        const auto show = [&] {
            lobby()->DisplayPulloutMenu(pages[at]);
            RunTicks(3);
            return ButtonsOn(menu.Owner());
        };
        for (size_t i = 0; i < show().size(); ++i) {
            show()[i]->Click();
            RunTicks(3);
            const PulloutPageData* page = menu.CurrentPageData();
            // Pages are compared by address, which works because the menu hands out the same
            // object for the same page.
            if (!IsPassedOver(*page) && std::ranges::find(pages, page) == pages.end())
                pages.push_back(page);
        }
    }
    // Shows that the clicks really led from page to page. Otherwise the next check would mean
    // little.
    EXPECT_GT(pages.size(), 2U);
    EXPECT_EQ(std::ranges::find(pages, ZBPageData::LoginPageData()), pages.end())
        << "a player with an account must not be asked to log in";
    lobby()->DisplayPulloutMenu(ZBPageData::AccountPageData());

    backend.emplace(BackendIn(theirs, port));
    // Nobody logs in here. The app has to do it by itself with what it kept from the earlier
    // session.
    ASSERT_TRUE(WaitUntil([] { return User::IsLoggedIn(); })) << ToastText();
    EXPECT_EQ(User::Current().id, ada);
    // Leaves time for an unwanted change of scene, which would close the menu.
    RunTicks(60);
    ASSERT_TRUE(lobby() && lobby()->IsPulloutMenuDisplayed()) << "the menu must stay open while the player reads it";
    EXPECT_EQ(menu.CurrentPageData(), ZBPageData::AccountPageData());
    lobby()->DismissPulloutMenu();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    EXPECT_EQ(User::Current().id, ada);
}

// If the response contains no message of the backend, the player can use the lobby until the backend responds properly.
TEST_F(StartTest, ExplainsInvalidResponses) {
    // Marks the cases that end in the lobby instead of a modal.
    constexpr auto Lobby = "";
    // The two answers with status 503 show that the status alone does not decide: with a message
    // there is a modal, without one the lobby.
    const std::tuple<int, std::string, std::string> cases[] = {
        {200, "<html>Welcome to our hotel</html>", Lobby},
        {503, "", Lobby},
        {503, R"({"error": {"message": "We are tidying up."}})", "NoInternetModal"},
        {500, R"({"error": {"message": "Something went wrong on the server."}})", "ErrorModal"},
        {400, R"({"error": {"code": -12, "message": "Version 2 is out."}})", "UpdateAppModal"},
    };
    for (const auto& [status, text, message] : cases) {
        OutgoingResponse response;
        response.status = status;
        response.json = text;
        // Gives the same answer to whatever the app requests. The response is captured by value,
        // so the handler has its own copy.
        const HttpServer server({}, [response](const IncomingRequest&) { return response; });
        Start("http://127.0.0.1:" + std::to_string(server.Port()));
        EXPECT_TRUE(WaitUntil([&] {
            return message == Lobby ? program->GetScene().Find<KingdomLobbyScene>() != nullptr : Message() == message;
        })) << message
            << " " << Message();
        // The app is closed while its server still exists, as the server is destroyed at the end
        // of this round.
        Close();
    }
}

TEST_F(StartTest, AsksForAnUpdateIfANewerVersionHasPlayed) {
    std::filesystem::create_directories(OwnBackend::Folder());
    {
        // The block closes the database before the app opens the same file.
        Database data(OwnBackend::Folder() / "backend.sqlite");
        // SQLite keeps this number in the file for the application's own use. 9999 stands for a
        // version far ahead of the one that is running.
        data.Transaction([&data] { data.Run("PRAGMA user_version = 9999"); });
    }
    Start();
    EXPECT_TRUE(WaitUntil([this] { return Message() == "UpdateAppModal"; })) << Message();
}

// The data folder lies inside a file, where not even root can create a folder.
TEST_F(StartTest, AsksForAUsableDataFolder) {
    const auto blocked = folder.Path() / "blocked";
    // Write() returns an error, so a false value means that the file was written.
    ASSERT_FALSE(Files::Write(blocked, ""));
    DataFolder::Override(blocked / "warren");
    Start();
    ASSERT_TRUE(WaitUntil([this] { return Message() == "DataFolderModal"; })) << Message();
    // With the file gone the folder can be created, and the app must go on without a restart.
    std::filesystem::remove(blocked);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    const std::string player = User::Current().id;
    Close();
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The same player after a restart proves that the data was stored in the folder that became
    // usable.
    EXPECT_EQ(User::Current().id, player);
}

} // namespace
} // namespace warren
