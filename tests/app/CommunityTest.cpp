// Plays, rates, shares and watches levels of other players, by keyboard.

#include "InProject.h"
#include "LobbyFixture.h"

#include "app/community/BuilderBanner.h"
#include "app/community/CommunityPlayScene.h"
#include "app/community/EncounterScene.h"
#include "app/community/SpectateScene.h"
#include "app/gameplay/KingdomPlayScene.h"
#include "app/menu/SubPageData.h"
#include "app/menu/TabbedPageContent.h"
#include "app/menu/play/LevelLink.h"
#include "app/menu/play/ProgressCells.h"
#include "app/menu/profile/ProfilePageContent.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/navigation/ZBPSceneTransitioner.h"
#include "backend/ServerContext.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "core/Logger.h"
#include "core/TransformExtensions.h"
#include "engine/RecordFile.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/messages/LevelMessages.h"
#include "server/Database.h"
#include "server/HttpServer.h"
#include "server/LocalBackend.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/Toggle.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/pullout/PulloutPage.h"

#include <SDL2/SDL_clipboard.h>
#include <atomic>
#include <future>
#include <limits>
#include <set>

namespace warren {
namespace {

// Runs the game against a backend in the same process, whose data lies in a folder the tests know.
// A test can therefore read and change the backend's SQLite file directly, stop the backend to
// play an outage, and start it again with its data intact.
struct CommunityTest : LobbyTest {

    // Kept apart from the backend, so that a test can destroy the backend and create another one
    // over the same data. Tests that do this store the old port here first.
    LocalBackend::Settings settings;
    // Empty until the first Open, and again while a test plays an outage. Code that asks it for
    // its port or URL must run before the reset.
    std::optional<LocalBackend> backend;

    // The folder has to be known before Open starts the backend. The tests build the path of
    // backend.sqlite from the same setting, so both refer to one file.
    CommunityTest() { settings.data.folder = folder.Path() / "theirs"; }
    // The body of this destructor runs before the members are destroyed, so the game is closed
    // while its backend still exists.
    ~CommunityTest() override { Close(); }

    // Starts the game, and the backend too if there is none. After a Close, a second call
    // therefore starts a new game against the same running backend, which is how tests check what
    // survived. The link is handed to the game as it starts.
    void Open(const std::string& link = {}) {
        if (!backend)
            backend.emplace(settings);
        Start(backend->Url(), link);
    }
    void OpenLobby() {
        Open();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        (void)app->Navigator().PlayRealmLobby("community");
        // The lobby is looked up on each poll, because there is none until the transition is over,
        // and it may refuse input for a while after that.
        ASSERT_TRUE(WaitUntil([this] {
            const auto* lobby = Lobby<RealmLobbyScene>();
            return lobby && lobby->Manager().ShouldAcceptPlayerInput();
        }));
        RunTicks(20);
    }

    // Opens a level with a present. The backend derives from the id of the player's record whether the level has one.
    // With the id "d" it does.
    void OpenLevelWithPresent() {
        width = 640;
        height = 360;
        OpenLobby();
        Database data(settings.data.folder / "backend.sqlite");
        // The row must be written between the two navigations: it needs the id of the current
        // user, and it has to be there before the level is requested, because the answer depends
        // on it.
        data.Run("INSERT INTO userLevelData (id, user, level, json) VALUES ('d', ?, 'half_baked', '{\"id\":\"d\"}')",
                 User::Current().id);
        (void)app->Navigator().PlaySharedLevel("VAUVN4");
        // A failed assertion ends only this function and not the test, so callers wrap the call in
        // ASSERT_NO_FATAL_FAILURE. Otherwise they would go on and dereference a scene that isn't
        // there.
        ASSERT_TRUE(WaitUntil([this] { return Community() && Community()->Manager().ShouldAcceptPlayerInput(); }))
            << ToastText();
    }

    // Gives null during a transition, even if a scene of this type exists at that moment. Polling
    // for a result therefore means waiting until the scene has fully arrived, and no test gets
    // hold of a scene that is about to be replaced. A pointer from here is good only until the
    // game changes the scene.
    template<class T> T* Seen() {
        return app->Transitioner().IsTransitioning() ? nullptr : program->GetScene().Find<T>();
    }
    CommunityPlayScene* Community() { return Seen<CommunityPlayScene>(); }

    // Repeats the recorded moves of the level's author.
    void Win(CommunityPlayScene& scene) {
        // The recording comes from the project's content and not from the backend, so this works
        // for levels that have a file of their id in that folder, even while the backend is down.
        const auto level = ReadRecord<Level>(InProject("content/backend/community/" + scene.LevelId() + ".json"));
        ASSERT_TRUE(level) << level.Error();
        // The moves fit only a level in its starting state. After a hint or a long wait, callers
        // restart the level with R first. The first callback advances the game by a frame, and the
        // second one tells when the round is over.
        ASSERT_TRUE(PlayLikeItsAuthor(
            scene.Play().Game(), *level->validation->replay->GetReplay(), [this] { return RunFrame(); },
            [&scene] { return scene.Manager().gameState->HasEnded(); }));
        ASSERT_EQ(scene.Manager().gameState->roundResult.endResult, EndResult::Win);
    }

    // Opens a present first, if the level had one by chance.
    WinLevelModal* WaitForWinModal(const CommunityPlayScene& scene) {
        // Stays null if the modal doesn't appear in time, so callers must check the result before
        // using it.
        WinLevelModal* modal = nullptr;
        (void)WaitUntil([&] {
            Modal* shown = scene.Modals().DisplayedModal();
            modal = dynamic_cast<WinLevelModal*>(shown);
            // Each poll presses Space again while another modal is in front, so several modals in
            // a row are dismissed too. A test that wants to check such a modal must do so before
            // it calls this method.
            if (shown && !modal)
                Press(SDL_SCANCODE_SPACE);
            return modal != nullptr;
        });
        // Callers click the modal or send it keys right away, so it gets some ticks first.
        RunTicks(20);
        return modal;
    }
};

TEST_F(CommunityTest, WinCanBeRatedAndTippedAndLeadsToNextLevel) {
    width = 640;
    height = 360;
    OpenLobby();
    ASSERT_TRUE(WalkInto(*Lobby<RealmLobbyScene>(), "community_play.recommended"));
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; })) << ToastText();
    // A copy, because the scene that owns the id is gone by the time it is compared with the next
    // level.
    const std::string first = Community()->LevelId();
    RunTicks(25);
    Win(*Community());

    WinLevelModal* shown = WaitForWinModal(*Community());
    ASSERT_TRUE(shown);
    WinLevelModal& modal = *shown;
    RunTicks(40);
    // Picks a tip for the builder. The comparison of the gold at the end shows that it costs 10.
    Click(Child<Toggle>(modal, "medium"));
    ASSERT_TRUE(modal.CurrentBuilderTip());
    Press(SDL_SCANCODE_U);
    RunTicks(5);
    EXPECT_EQ(modal.CurrentRating(), 1);
    for (const SDL_Scancode key : {SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_RIGHT})
        Press(key);
    const SceneObject* selected = Community()->GetCanvas().Selected();
    EXPECT_TRUE(selected && selected->name == "follow")
        << "the arrow keys must reach the builder's follow button beside the modal";
    // Read before Space leaves the level, because the tip is still open to change until then. With
    // 500 gold here, 490 are expected after the next level has opened.
    const int32_t gold = UserData::Current().inventory.gold;
    // Deletes the quests, because one about votes would change the player's gold.
    Database(settings.data.folder / "backend.sqlite").Run("DELETE FROM userQuests");
    // The follow button was the last thing selected, and still Space has to lead on to the next
    // level.
    Press(SDL_SCANCODE_SPACE);
    ASSERT_TRUE(WaitUntil([&] { return Community() && Community()->LevelId() != first; })) << ToastText();
    RunTicks(20);
    EXPECT_EQ(UserData::Current().inventory.gold, gold - 10);

    // Asks the backend and not the game. The level that was won and the one that has just opened
    // both count as played, which makes two.
    const auto played = Await(app->Client<ZBPRemoteLevelManager>().GetRecentlyPlayed(nullptr));
    ASSERT_TRUE(played.success);
    EXPECT_EQ(played.success->responseObject.levels.size(), 2u);
}

// The round is too short to be recorded for others, but the gold in it must still count.
TEST_F(CommunityTest, QuickWinInSlowTimeCountsForQuests) {
    OpenLobby();
    auto& quests = app->Client<RemoteUserQuestManager>();
    // Requests the quests anew on each call, so it shows what the backend has counted and not what
    // the game believes. It reads the first quest, which the update below has to turn into the one
    // about gold.
    const auto goldFound = [&] {
        return Await(quests.GetUserQuests({})).success->responseObject.userQuests.at(0).completedAmount;
    };
    goldFound(); // the first request creates the quests
    Database data(settings.data.folder / "backend.sqlite");
    // Makes one quest count gold, and the other one impossible: it needs a win within a millisecond.
    data.Run("UPDATE userQuests SET json = CASE json ->> 'type' WHEN 'FINISH_TIME' THEN "
             "json_set(json, '$.requiredAmount', 1) ELSE "
             "json_set(json, '$.type', 'PICKUP_GOLD', '$.requiredAmount', 9) END");
    (void)app->Navigator().PlaySharedLevel("VAUVN4");
    ASSERT_TRUE(WaitUntil([this] { return Community() && Community()->Manager().ShouldAcceptPlayerInput(); }));
    // Queued before the first move, so that the round is played in slow time. The check after the
    // win makes sure that this really happened, as the test would prove nothing otherwise.
    Community()->Manager().slowTimeModule.QueueBeginSlowTime();
    Win(*Community());
    EXPECT_TRUE(Community()->Manager().gameState->roundResult.slowTimeUsed);
    ASSERT_TRUE(WaitForWinModal(*Community()));
    // The 3 gold of this level stay below the 9 that the changed quest requires, so the win
    // doesn't complete the quest and the bare count can be compared.
    EXPECT_EQ(goldFound(), 3);
    // A session of the player may well exist for this level. What must not exist is one with at
    // least one replay in it, because others could then watch it.
    Rows watchable = data.Select("SELECT 1 FROM userLevelSessions WHERE user = ? AND level = 'half_baked' AND "
                                 "json_array_length(json, '$.replays') > 0",
                                 User::Current().id);
    EXPECT_FALSE(watchable.Next());
}

TEST_F(CommunityTest, BannerLeadsToOtherLevelsOfTheBuilder) {
    width = 640;
    height = 360;
    Open();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    (void)app->Navigator().PlayCommunityLevel("newest");
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; })) << ToastText();
    RunTicks(25);
    // The banner belongs to the level's scene. The reference stays usable because the menu opens
    // over that scene without replacing it.
    const auto& banner = *program->GetScene().Find<BuilderBanner>();
    Click(Child<Button>(banner, "follow"));
    // The button changes some time after the click, so the test polls for it.
    EXPECT_TRUE(WaitUntil([&] { return Child<Button>(banner, "unfollow").IsActiveAndEnabled(); }));
    Click(Child<GraphicButton>(banner, "username"));
    const PulloutMenu& menu = Community()->Menu();
    // Evaluated anew on each call, because the menu shows no profile until the click on the name
    // has taken effect. The cast gives null for other pages.
    const auto profile = [&] { return dynamic_cast<ProfilePageContent*>(menu.Page().PageContent()); };
    // The type of the page alone proves little, since the same class also shows the player's own
    // profile.
    ASSERT_TRUE(WaitUntil([&] { return profile() && !profile()->IsCurrentUserProfile(); }));
    RunTicks(30);
    Click(Child<Toggle>(*profile(), "levels"));
    // Collects the rows on each poll, because the list fills only after the tab is opened. The
    // level being played is by this builder, so its name must turn up among them.
    const auto isListed = [&] {
        const auto rows = program->GetScene().FindAll<LevelProgressCell>();
        return std::ranges::any_of(rows, [&](const LevelProgressCell* row) {
            return Child<Label>(*row, "Text").Shown() == Community()->GetLevel()->name;
        });
    };
    EXPECT_TRUE(WaitUntil(isListed));
}

TEST_F(CommunityTest, PresentInLevelCanBeClaimedOnce) {
    ASSERT_NO_FATAL_FAILURE(OpenLevelWithPresent());
    CommunityPlayScene& scene = *Community();
    // Looks at the level as it is now, so the same check serves before the win and after the
    // restart.
    const auto isPresentThere = [&] { return scene.Manager().Environment().EntityWithName("reward") != nullptr; };
    ASSERT_TRUE(isPresentThere()) << "the level must contain a present";
    // The first key opens a modal, and Space accepts it, which starts the hint. The hint has to be
    // running for the check of the hint button further down.
    Press(SDL_SCANCODE_H);
    ASSERT_TRUE(WaitUntil([&] { return scene.Modals().DisplayedModal() != nullptr; }));
    RunTicks(20);
    Press(SDL_SCANCODE_SPACE);
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().hintModule.IsActive(); }));
    RunTicks(20);
    Press(SDL_SCANCODE_N);
    ASSERT_TRUE(WaitUntil([&] { return scene.Modals().DisplayedModal() != nullptr; }))
        << "the player must be warned that skipping leaves the present behind";
    RunTicks(20);
    EXPECT_FALSE(Child<Button>(*scene.Modals().DisplayedModal(), "hint").Owner().IsActive())
        << "no hint must be offered while one is playing";
    // Closes the warning without skipping. The wait covers the modals of the whole scene, so none
    // is left to swallow the next key.
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return !ModalDisplayer::AnyModalDisplayed(scene.GetScene()); }));
    RunTicks(20);
    // The hint has been playing in the level, so it must be restarted before the author's moves
    // can fit.
    Press(SDL_SCANCODE_R);
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput(); }));
    Win(scene);

    // The first modal after the win must be the one with the present. This has to be checked
    // before WaitForWinModal, which dismisses that modal with Space.
    ASSERT_TRUE(WaitUntil([&] { return scene.Modals().DisplayedModal() != nullptr; }));
    EXPECT_TRUE(dynamic_cast<const RewardModal*>(scene.Modals().DisplayedModal()));
    ASSERT_TRUE(WaitForWinModal(scene));
    // Plays the same level again in the same scene, this time with the present already claimed.
    Click(scene.Modals().DisplayedModal()->ActionButton());
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput(); }));
    EXPECT_FALSE(isPresentThere());
    // Requests the level from the backend as well, since its absence in the running scene could be
    // the game's doing alone. The definition that is sent must no longer mention the present.
    const auto again = Await(app->Client<ZBPRemoteLevelManager>().PlaySharedLevel("VAUVN4", nullptr));
    ASSERT_TRUE(again.success);
    EXPECT_EQ(again.success->responseObject.level.jsonDefinition.find("reward"), std::string::npos);
}

TEST_F(CommunityTest, CurrentLevelIsSelectedInListOfItsBuilder) {
    ASSERT_NO_FATAL_FAILURE(OpenLevelWithPresent());
    Press(SDL_SCANCODE_RIGHT); // selects the keyboard as the input device
    Database data(settings.data.folder / "backend.sqlite");
    // The builder's id is taken from the database, so that the test can open that profile without
    // clicking through the banner.
    Rows author = data.Select("SELECT owner FROM levels WHERE id = ?", Community()->LevelId());
    ASSERT_TRUE(author.Next());
    PulloutMenuScene& scene = *Community();
    scene.DisplayPulloutMenu();
    // Opens the player's own profile, then configures the page with a copy in which only the
    // user's id differs. That is enough for the tab with the levels to list those of the builder.
    auto* page = ComponentCast<ProfilePageContent>(*scene.Menu().LoadPageData(ZBPageData::ZBPProfilePageData()));
    GetProfileResponse profile = page->Profile();
    profile.user.id = author.Text(0);
    page->Configure(profile);
    page->SelectSubPageData(SubPageData::LevelsPageData);
    // Nothing may be selected while the list loads, so a missing selection counts as no match and
    // the poll goes on. The selected object is recognised by a label in it that shows the name of
    // the current level.
    EXPECT_TRUE(WaitUntil([&] {
        const SceneObject* selected = scene.GetCanvas().Selected();
        const auto labels = selected ? selected->GetComponentsInChildren<Label>() : std::vector<Label*>();
        return std::ranges::any_of(labels,
                                   [&](const Label* label) { return label->Shown() == Community()->GetLevel()->name; });
    }));
}

TEST_F(CommunityTest, MenuContinuesOnceTheBackendResponds) {
    Open();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The running game keeps using the old URL, so the next backend must listen on the same port.
    // The port has to be read before the backend is destroyed.
    settings.http.port = backend->Port();
    backend.reset();
    // The page needs data from the backend, which is gone by now, so opening it must lead to a
    // message.
    PlayScene()->DisplayPulloutMenu(ZBPageData::ZBPProfilePageData());
    const ModalDisplayer& messages = *PlayScene()->Menu().modalDisplayer;
    ASSERT_TRUE(WaitUntil([&] { return messages.DisplayedModal() != nullptr; }));
    // Kept to compare the object itself later. A second message with the same text would be
    // another object and fail the test.
    const Modal* message = messages.DisplayedModal();
    RunTicks(400);
    EXPECT_EQ(messages.DisplayedModal(), message)
        << "the same message must stay open while the page repeats its request";
    backend.emplace(settings);
    // No key is pressed here: the message must close by itself as soon as a repeated request
    // succeeds.
    EXPECT_TRUE(WaitUntil([&] { return !messages.DisplayedModal(); }));
}

TEST_F(CommunityTest, WinWithoutBackendKeepsThePresent) {
    ASSERT_NO_FATAL_FAILURE(OpenLevelWithPresent());
    settings.http.port = backend->Port();
    // Has its own connection to the file, so it can still be used after the backend and the game
    // are closed.
    Database data(settings.data.folder / "backend.sqlite");
    CommunityPlayScene& scene = *Community();
    // Stopped after the level has loaded but before the win, so the level can be played to its end
    // while the result can't be delivered.
    backend.reset();
    Win(scene);
    ASSERT_TRUE(WaitUntil([this] { return Message() == "NoInternetModal"; }));
    RunTicks(10);
    // Dismisses the message. The player must then be able to move again, without the message
    // coming back and without a modal for a win that the backend never heard of.
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput() && Message().empty(); }));
    RunTicks(200); // long enough to notice a repeated request
    EXPECT_EQ(Message(), "");
    EXPECT_FALSE(scene.Modals().DisplayedModal());

    backend.emplace(settings);
    Press(SDL_SCANCODE_R); // restarts the level, because its enemies have moved during the wait
    RunTicks(3);
    Win(scene);
    ASSERT_TRUE(WaitUntil([&] { return scene.Modals().DisplayedModal() != nullptr; })) << Message();
    // The failed attempt must not have used up the present, so it's offered now as if for the
    // first time.
    EXPECT_TRUE(dynamic_cast<const RewardModal*>(scene.Modals().DisplayedModal()));
    WinLevelModal* modal = WaitForWinModal(scene);
    ASSERT_TRUE(modal);
    // Sets the choices directly, as keys are not what this test is about. A rating of 1 is what
    // the key U gives.
    modal->SetChoices({.rating = 1, .builderTip = {}});
    // Escape opens the menu and hides the modal while its choices are not yet final. The game is
    // then closed in just this state.
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return scene.IsPulloutMenuDisplayed(); }));
    Close();
    // There is no polling here: the rating must be stored by the time Close returns.
    data.Transaction([&] {
        Rows record = data.Select("SELECT json ->> 'plays', json ->> 'rating' FROM userLevelData WHERE id = 'd'");
        ASSERT_TRUE(record.Next());
        EXPECT_EQ(record.Integer(0), 3) << "two wins and a new start are three plays";
        EXPECT_EQ(record.Integer(1), 1) << "closing the game with the menu open must not lose the rating";
    });
}

TEST_F(CommunityTest, VoteIsSentInTheBackgroundAndSurvivesClosingTheWindow) {
    ASSERT_NO_FATAL_FAILURE(OpenLevelWithPresent());
    Database data(settings.data.folder / "backend.sqlite");
    Win(*Community());
    ASSERT_TRUE(WaitForWinModal(*Community()));
    // The window is closed right after the vote, with the modal still open, so the player never
    // moved on to another level.
    Press(SDL_SCANCODE_U);
    Close();
    // The backend has kept running, so this is a new game that meets the same data.
    Open();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    (void)app->Navigator().PlayCommunityLevel("newest");
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; })) << Message();
    // A missing record counts as 0, so the poll below simply goes on until the vote has arrived.
    const auto rating = [&data] {
        Rows record = data.Select("SELECT json ->> 'rating' FROM userLevelData WHERE id = 'd'");
        return record.Next() ? record.Integer(0) : 0;
    };
    EXPECT_TRUE(WaitUntil([&] { return rating() == 1; }));

    ASSERT_TRUE(WaitUntil([this] { return Community()->Manager().ShouldAcceptPlayerInput(); }));
    // Copied for the comparison at the end, when this scene has been replaced.
    const std::string level = Community()->LevelId();
    Win(*Community());
    ASSERT_TRUE(WaitForWinModal(*Community()));
    // The level vanishes between the win and the player's answer to the modal. Whatever becomes of
    // that answer, the player must still get to another level.
    data.Run("UPDATE levels SET published = NULL WHERE id = ?", level); // the author withdraws the level
    RunTicks(35);
    Press(SDL_SCANCODE_D);
    Press(SDL_SCANCODE_SPACE);
    EXPECT_TRUE(WaitUntil([&] { return Community() && Community()->LevelId() != level; })) << ToastText();
}

TEST_F(CommunityTest, VoteCountsIfTheWindowIsClosedBeforeTheResponse) {
    ASSERT_NO_FATAL_FAILURE(OpenLevelWithPresent());
    Win(*Community());
    ASSERT_TRUE(WaitForWinModal(*Community()));
    Press(SDL_SCANCODE_U);
    // Holds back the response of the silent server until the test fulfils it.
    std::promise<void> end;
    // Set on a thread of the server and read by the test, hence atomic.
    std::atomic<bool> isAsked = false;
    // Accepts the request but doesn't answer it. The future is shared, so the handler can keep a
    // copy and more than one request can wait for the same end.
    const HttpServer silent({}, [&isAsked, ended = end.get_future().share()](const IncomingRequest&) {
        isAsked = true;
        ended.wait();
        return OutgoingResponse();
    });
    // Only now is the game sent to the silent server, so that the request caused by Space gets
    // stuck there and all earlier ones were answered normally.
    ServerContext::Instance().url = "http://127.0.0.1:" + std::to_string(silent.Port());
    Press(SDL_SCANCODE_SPACE);
    EXPECT_TRUE(WaitUntil([&isAsked] { return isAsked.load(); }));
    // Restored while the request still hangs, so whatever the game sends from here on reaches the
    // real backend.
    ServerContext::Instance().url = backend->Url();
    Close();
    // Comes after Close, so that the response is sure to be too late for the game.
    end.set_value();

    Open();
    Database data(settings.data.folder / "backend.sqlite");
    // Polled, because the vote may reach the backend only some time after the second start.
    EXPECT_TRUE(WaitUntil([&data] {
        Rows record = data.Select("SELECT 1 FROM userLevelData WHERE id = 'd' AND json ->> 'rating' = 1");
        return record.Next();
    }));
}

TEST_F(CommunityTest, WonLevelCanBePlayedAgainAndSkipped) {
    width = 640;
    height = 360;
    OpenLobby();
    (void)app->Navigator().PlayCommunityLevel("hardest");
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; }));
    // Playing the level again keeps the scene, so this reference serves until N leads to another
    // level. From there on the test asks Community() again.
    CommunityPlayScene& scene = *Community();
    const std::string first = scene.LevelId();
    Win(scene);
    // Opens the menu before the modal for the win has appeared.
    Press(SDL_SCANCODE_ESCAPE);
    RunTicks(100); // the modal waits for the menu to be closed
    Press(SDL_SCANCODE_ESCAPE);
    WinLevelModal* modal = WaitForWinModal(scene);
    ASSERT_TRUE(modal);
    Click(modal->ActionButton());
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput(); }))
        << "the level must accept moves again";

    Press(SDL_SCANCODE_R); // restarts the level, because its enemies have moved during the wait
    RunTicks(3);
    Win(scene);
    modal = WaitForWinModal(scene);
    ASSERT_TRUE(modal);
    const int32_t gold = UserData::Current().inventory.gold;
    // These choices must outlast the menu, another modal on top and the way back, without being
    // sent.
    modal->SetChoices({-1, Price{10, CurrencyType::Gold}});
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return scene.IsPulloutMenuDisplayed(); }))
        << "Escape must open the menu, so that the player can leave the level";
    RunTicks(20);
    Press(SDL_SCANCODE_ESCAPE);
    // The modal returns once the menu is closed, and it must still hold both choices.
    modal = WaitForWinModal(scene);
    ASSERT_TRUE(modal);
    EXPECT_EQ(modal->CurrentRating(), -1);
    EXPECT_EQ(modal->CurrentBuilderTip(), (Price{10, CurrencyType::Gold}));
    EXPECT_EQ(UserData::Current().inventory.gold, gold)
        << "the tip must not be paid while the player can still change it";
    // Lays a second modal over the first one, so that the menu button now lies below a modal.
    scene.Modals().DisplayOver(scene.Modals().Create("KingdomCompleteModal"));
    RunTicks(20);
    Click(*TransformExtensions::FindRecursive(scene.GetCanvas().Owner(), "menu_button")->GetComponent<Button>());
    RunTicks(20);
    EXPECT_FALSE(scene.IsPulloutMenuDisplayed()) << "the menu must not open below a modal";
    // The helper dismisses the upper modal with Space. The pointer must be the same as before: the
    // first modal was covered, not created again.
    ASSERT_EQ(WaitForWinModal(scene), modal);
    RunTicks(20);
    // The other way into the menu from this modal: a button inside it. Closing the menu must bring
    // the modal back here too, since its action button is clicked next.
    Click(Child<Button>(*scene.Modals().DisplayedModal(), "market"));
    ASSERT_TRUE(WaitUntil([&] { return scene.IsPulloutMenuDisplayed(); }));
    RunTicks(20);
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return !scene.IsPulloutMenuDisplayed(); }));
    RunTicks(20);
    Click(scene.Modals().DisplayedModal()->ActionButton());
    // The end of the old round is waited out first, and then the moment in which the new one
    // accepts moves. No modal of the old round may remain.
    ASSERT_TRUE(WaitUntil([&] { return !scene.Manager().gameState->HasEnded(); }));
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput(); }));
    RunTicks(20);
    EXPECT_FALSE(scene.Modals().DisplayedModal());
    // Counts the two panels by the names of their objects. A panel that is still opening counts as
    // seen, so 2 means both and 0 means neither.
    const auto seenPanels = [&scene] {
        const std::vector<DisplayPanel*> panels = scene.GetCanvas().Owner().GetComponentsInChildren<DisplayPanel>(true);
        return std::ranges::count_if(panels, [](const DisplayPanel* panel) {
            const std::string& name = panel->Owner().name;
            return (name == "level_name" || name == "builder_banner") && panel->IsDisplayedOrDisplaying();
        });
    };
    for (const int seen : {2, 0, 2}) {
        EXPECT_EQ(seenPanels(), seen);
        Press(SDL_SCANCODE_I);
        RunTicks(10);
    }
    const SceneObject& canvas = scene.GetCanvas().Owner();
    Click(*TransformExtensions::FindRecursive(canvas, "peeking_builder")->GetComponent<Button>());
    RunTicks(10);
    EXPECT_EQ(seenPanels(), 2) << "the panels must also open without a keyboard";
    // With the mouse, the rabbit in the banner closes what the peeking builder opened.
    Click(Child<Button>(*TransformExtensions::FindRecursive(canvas, "builder_banner")->GetComponent<Element>(),
                        "rabbit"));
    RunTicks(10);
    EXPECT_EQ(seenPanels(), 0);
    Press(SDL_SCANCODE_N);
    EXPECT_TRUE(WaitUntil([&] { return Community() && Community()->LevelId() != first; })) << ToastText();
}

TEST_F(CommunityTest, LinkOpensLevelInAnotherGame) {
    OpenLobby();
    (void)app->Navigator().PlayCommunityLevel("newest");
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; }));
    const std::string level = Community()->LevelId();
    Press(SDL_SCANCODE_L);
    // SDL hands over memory that the caller must release with SDL_free, so the text is copied into
    // a string first.
    char* copied = SDL_GetClipboardText();
    const std::string link = copied;
    SDL_free(copied);
    // The link must also be accepted as input in the menu, so it has to contain a token that can
    // be read.
    EXPECT_TRUE(LevelLink::ReadSharingToken(link)) << link << " can't be typed into the menu";
    Close();

    // Another data folder makes the next start a different game, while the backend and its levels
    // stay the same.
    const TemporaryFolder other;
    DataFolder::Override(other.Path());
    Open(link);
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; })) << link << ToastText() << Message();
    EXPECT_EQ(Community()->LevelId(), level);
    // The folder above goes out of scope at the end of this body, before the fixture's destructor
    // runs. Without this call the game would still be running then.
    Close();
}

TEST_F(CommunityTest, KingdomContinuesWhereItWasAfterACommunityLevel) {
    Open();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The level the kingdom stands at before the detour, copied because the progress may change
    // while another level is played.
    const std::string own = KingdomContext::Instance().levelProgress->id;
    (void)app->Navigator().PlaySharedLevel("VAUVN4");
    ASSERT_TRUE(WaitUntil([this] { return Community() && Community()->Manager().ShouldAcceptPlayerInput(); }));
    Win(*Community());
    const WinLevelModal* modal = WaitForWinModal(*Community());
    ASSERT_TRUE(modal);
    Click(Child<Button>(*modal, "kingdom"));
    ASSERT_TRUE(WaitUntil([this] { return Seen<KingdomLobbyScene>() != nullptr; })) << ToastText();
    RunTicks(20);

    auto& lobby = *Seen<KingdomLobbyScene>();
    // Goes on from the menu as a player would, so the test covers the button and not just the
    // stored progress.
    lobby.DisplayPulloutMenu(ZBPageData::PlayPageData());
    RunTicks(30);
    Click(Child<Button>(lobby.Menu().Page(), "go_on"));
    ASSERT_TRUE(WaitUntil([this] { return Seen<KingdomPlayScene>() != nullptr; })) << ToastText();
    EXPECT_EQ(Seen<KingdomPlayScene>()->LevelId(), own);
}

// Compares the recorded game states with those of the replay.
TEST_F(CommunityTest, SpectatingReplaysEachTickAndCanBeSkipped) {
    width = 640;
    height = 360;
    OpenLobby();
    (void)app->Navigator().Spectate();
    ASSERT_TRUE(WaitUntil([this] { return Seen<SpectateScene>() != nullptr; })) << ToastText();
    SpectateScene& scene = *Seen<SpectateScene>();
    const auto& watched = Child<Element>(*scene.GetCanvas().Root().Owner().GetComponent<Element>(), "watched");
    EXPECT_TRUE(Child<Label>(watched, "text").Shown().starts_with("You're watching "));
    EXPECT_TRUE(watched.Owner().IsActive()) << "the player must see that this is somebody else's rabbit";
    // Both lists are declared before the subscriptions that write to them, so they are destroyed
    // after them.
    std::vector<std::string> failures;
    std::vector<EndResult> results;
    // Makes the replay compare its states with the recorded ones. Differences arrive as messages
    // through onFail, and the test collects them.
    scene.Manager().replayModule.checksStates = true;
    const Subscription failed = scene.Manager().replayModule.onFail.Add(
        [&failures](const std::string& message) { failures.push_back(message); });
    const Subscription ended = scene.Manager().onRoundEnded.Add(
        [&results](const RoundResult& result) { results.push_back(result.endResult); });
    // Held down instead of pressed, because the zoom is checked while the key is still down. The
    // release follows below, so that the key doesn't affect the rest of the test.
    PushKey(SDL_SCANCODE_SPACE, true);
    RunTicks(45);
    EXPECT_TRUE(scene.Play().Game().Controls().IsZooming()) << "spectators must be able to zoom out";
    PushKey(SDL_SCANCODE_SPACE, false);
    // Ends after two events of either kind: two finished rounds, or a finished round and a
    // failure, for example. As no failures may have occurred, two rounds must have been replayed
    // without a difference.
    ASSERT_TRUE(WaitUntil([&] { return results.size() + failures.size() > 1; }));
    EXPECT_EQ(failures, std::vector<std::string>());
    EXPECT_EQ(results.front(), EndResult::Win);

    // Skipping may lead to a level that was already seen, so the ids go into a set and up to 12
    // attempts are made. Two different ids prove that skipping works. The id is stored before the
    // key is pressed, so the level after a skip is counted in the next pass.
    std::set<std::string> levels;
    for (int i = 0; i < 12 && levels.size() < 2; ++i) {
        levels.insert(scene.LevelId());
        Press(SDL_SCANCODE_N);
        RunTicks(20);
    }
    EXPECT_EQ(levels.size(), 2u);

    ASSERT_TRUE(WaitUntil([&] { return !scene.Manager().gameState->HasEnded(); }));
    scene.RealmButtonPressed();
    EXPECT_TRUE(WaitUntil([this] { return Seen<RealmLobbyScene>() != nullptr; }));
}

TEST_F(CommunityTest, PortalsHaveNamesWhileSpectatingALobby) {
    OpenLobby();
    // A copy, because the lobby's scene is replaced by the one for spectators.
    const Level lobby = *Lobby<RealmLobbyScene>()->GetLevel();
    // A made-up visit without any moves. Its last tick is 1000, so the replay doesn't end while
    // the test still looks at the lobby.
    Replay visit;
    visit.lastGameplayTick = 1000;
    const UserLevelReplay round(visit, EndResult::Quit, 0);
    ZBPSceneTransitioner::TransitionToSpectateScene(*app, lobby, {UserLevelSession(lobby.definitionHash, {round})});
    ASSERT_TRUE(WaitUntil([this] { return Seen<SpectateScene>() != nullptr; })) << ToastText();
    // The lookup uses the id of the portal's object, whereas the expected text is the name that
    // players read.
    const LevelEntity* portal =
        Seen<SpectateScene>()->Manager().Environment().EntityWithObjectId("community_play.newest");
    ASSERT_TRUE(portal);
    const MessageDisplay* name = program->GetScene().Find<LevelMessages>()->FindPermanentMessageDisplay(*portal);
    ASSERT_TRUE(name);
    EXPECT_EQ(name->Message(), "Newest");
}

// The start position comes from another player, and may be invalid.
TEST_F(CommunityTest, SpectatedRabbitStartsInsideTheLevel) {
    OpenLobby();
    const Level lobby = *Lobby<RealmLobbyScene>()->GetLevel();
    Replay visit;
    visit.lastGameplayTick = 1000;
    UserLevelSession session(lobby.definitionHash, {UserLevelReplay(visit, EndResult::Quit, 0)});
    // Lies far outside any grid, with both ends of the range covered: adding 1 to the first number
    // or subtracting 1 from the second would already overflow.
    session.startCoordinate = {std::numeric_limits<int32_t>::max(), std::numeric_limits<int32_t>::min()};
    ZBPSceneTransitioner::TransitionToSpectateScene(*app, lobby, {session});
    ASSERT_TRUE(WaitUntil([this] { return Seen<SpectateScene>() != nullptr; })) << ToastText();
    RunTicks(30);
    const LevelEntity* rabbit = Seen<SpectateScene>()->Manager().Environment().localPlayer;
    ASSERT_TRUE(rabbit);
    // It doesn't matter which tile the game chooses instead, as long as there is ground at it.
    EXPECT_TRUE(Seen<SpectateScene>()->Manager().Environment().GroundEntityAtStartCoordinate(
        rabbit->tileObject->startCoordinate));
}

// The most popular levels are damaged, so that the game must skip them.
TEST_F(CommunityTest, DamagedLevelsAreSkippedAndLogged) {
    // 200,000 nested arrays that are never closed. A parser that descends recursively without a
    // limit would run out of stack.
    const std::string endless = std::string(200'000, '[');
    OpenLobby();
    Database data(settings.data.folder / "backend.sqlite");
    // Each level is damaged in another way, so that each has to be caught at a different point.
    // This first one is JSON that breaks off in the middle of an object.
    data.Transaction([&] {
        data.Run("UPDATE levels SET published = json_set(published, '$.jsonDefinition', '{\"tiles\":[{') WHERE id = ?",
                 "mind_the_gap");
        data.Run("UPDATE levels SET published = json_set(published, '$.jsonDefinition', ?) WHERE id = ?", endless,
                 "half_baked");
        // Well-formed JSON with an absurd size: 2,000,000,000 by 2 makes 4,000,000,000 cells, more
        // than the 2,147,483,647 that a signed 32-bit number can hold. The size is changed both
        // beside the definition and inside it, so the two agree.
        data.Run("UPDATE levels SET published = json_set(published, '$.gridSize', json('{\"x\":2000000000,\"y\":2}'), "
                 "'$.jsonDefinition', '{\"gridSize\":{\"x\":2000000000,\"y\":2}}') WHERE id = ?",
                 "i_heart_crates");
        // hex writes two digits per byte, so the name becomes 34,000,000 characters long.
        data.Run("UPDATE levels SET published = json_set(published, '$.name', hex(zeroblob(17000000))) WHERE id = ?",
                 "hole_lot_of_love"); // too large for a client, so the backend doesn't send it
    });
    (void)app->Navigator().PlayCommunityLevel("recommended");
    ASSERT_TRUE(WaitUntil([this] { return Community() != nullptr; })) << ToastText();
    // Keeps only the messages about levels that were passed over, so that an id mentioned
    // elsewhere in the log doesn't count.
    std::string log;
    for (const LogEntry& entry : Logger::GetPopulatedLogEntries())
        log += entry.message.find("passed over") == std::string::npos ? "" : entry.message + "\n";
    // Checked apart from the others, because the game never receives this level and so has no
    // reason to log it.
    EXPECT_NE(Community()->LevelId(), "hole_lot_of_love");
    for (const char* id : {"mind_the_gap", "half_baked", "i_heart_crates"}) {
        EXPECT_NE(Community()->LevelId(), id);
        const size_t line = log.find(id);
        EXPECT_NE(line, log.npos) << log;
        // Searches again behind the first hit. A second one would mean that the game tried or
        // reported the same level twice.
        EXPECT_EQ(log.find(id, line + 1), log.npos) << log;
    }
}

TEST_F(CommunityTest, MarketsDifferButEachStaysTheSame) {
    width = 640;
    height = 360;
    OpenLobby();
    // Goes to the market that precedes the given level, and returns the hash of its definition.
    // The response is built by hand with just an id and an encounter, so any difference between
    // two markets can come only from the id. The last argument is empty, as the test doesn't go on
    // to the level.
    const auto marketBefore = [this](const char* levelId) {
        PlayLevelResponse next;
        next.level.id = levelId;
        next.encounter.emplace();
        ZBPSceneTransitioner::TransitionToEncounterSceneIfNeeded(*app, next, [] {});
        EXPECT_TRUE(WaitUntil([&] {
            EncounterScene* scene = Seen<EncounterScene>();
            return scene && scene->Manager().ShouldAcceptPlayerInput();
        }));
        const LevelEnvironment& environment = Seen<EncounterScene>()->Manager().Environment();
        // The hashes would also differ for scenes that aren't markets, so the building must be
        // there.
        EXPECT_TRUE(environment.EntityWithName("building_rabbit_market"));
        return environment.Definition().GetHashCode();
    };
    std::set<int32_t> markets;
    for (const char* levelId : {"one_for_the_road", "luck_of_the_clover", "home_sweet_home", "short_fuse"})
        markets.insert(marketBefore(levelId));
    // A set drops duplicates, so four entries mean that no two of the four markets are the same.
    EXPECT_EQ(markets.size(), 4u);
    // The market is entered twice for the same id. A choice made at random on each visit would be
    // likely to fail here.
    EXPECT_EQ(marketBefore("home_sweet_home"), marketBefore("home_sweet_home"));
}

// Opening the level takes a moment, in which players often press the key again.
TEST_F(CommunityTest, PressingSkipTwiceSkipsOnce) {
    OpenLobby();
    // Raises the counter so that the next level is preceded by a market, without playing five
    // levels first.
    Database(settings.data.folder / "backend.sqlite")
        .Run("UPDATE users SET memory = json_set(memory, '$.levelsSinceEncounter', 5) WHERE id = ?",
             User::Current().id);
    (void)app->Navigator().PlayCommunityLevel("newest");
    ASSERT_TRUE(WaitUntil([this] { return Seen<EncounterScene>() != nullptr; })) << ToastText() << Message();
    RunTicks(40);
    Press(SDL_SCANCODE_N);
    // The test goes on in the first moment at which the level is there, so that the next key press
    // comes as early as possible.
    ASSERT_TRUE(WaitUntil([this] { return Community() && !app->Transitioner().IsTransitioning(); }));
    const std::string level = Community()->LevelId();
    Press(SDL_SCANCODE_N);
    RunTicks(60);
    ASSERT_TRUE(Community());
    // The same id after 60 ticks shows that the second press was ignored and not merely delayed.
    EXPECT_EQ(Community()->LevelId(), level);
    EXPECT_FALSE(Community()->Modals().DisplayedModal()) << "the second key press must not try to skip the next level";
    Press(SDL_SCANCODE_K);
    EXPECT_TRUE(WaitUntil([this] { return Seen<RealmLobbyScene>() != nullptr; }))
        << "K must lead back to the lobby, not to the next level";
}

TEST_F(CommunityTest, MarketSellsARabbitAndLeadsToTheLevel) {
    width = 640;
    height = 360;
    OpenLobby();
    // Gives the player plenty of both currencies, so the purchase can't fail for lack of money,
    // and makes a market due at the same time.
    Database(settings.data.folder / "backend.sqlite")
        .Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 99999, '$.inventory.gem', 99999), "
             "memory = json_set(memory, '$.levelsSinceEncounter', 5) WHERE id = ?",
             User::Current().id);
    (void)app->Navigator().PlayCommunityLevel("newest");
    ASSERT_TRUE(WaitUntil([this] { return Seen<EncounterScene>() != nullptr; })) << ToastText() << Message();
    EncounterScene& scene = *Seen<EncounterScene>();
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput(); }));
    RunTicks(30);
    const auto& environment = scene.Manager().Environment();
    EXPECT_TRUE(scene.Messages().FindPermanentMessageDisplay(*environment.EntityWithName("rabbit_for_sale")));
    // The ticks after the key let one step finish before the next one begins.
    const auto step = [&](SDL_Scancode key) {
        Press(key);
        RunTicks(8);
    };
    // Two steps to the right lead to the rabbit, and reaching it opens the offer.
    for (int i = 0; i < 2; ++i)
        step(SDL_SCANCODE_RIGHT);
    ASSERT_TRUE(WaitUntil([&] { return scene.Modals().DisplayedModal() != nullptr; }));
    RunTicks(20);

    // Keeps the real address for later, and sends the game to a port where no answer is expected.
    // The backend itself goes on running.
    const std::string backendUrl = std::exchange(ServerContext::Instance().url, "http://127.0.0.1:1");
    // Raises the event by hand, as if the offer were out of date, so that the game makes a request
    // that fails. The cast isn't checked, so the modal shown must be the offer at this point.
    static_cast<EncounterOfferModal*>(scene.Modals().DisplayedModal())->onProductRefreshRequired.Raise();
    // The failure is shown by the displayer of the app and not by that of the scene, so a wait on
    // the scene's modals would miss it.
    ASSERT_TRUE(WaitUntil([this] { return app->Modals().Displayer().DisplayedModal(); }))
        << "the player must be told that the connection failed";
    ServerContext::Instance().url = backendUrl;
    RunTicks(20);
    Click(app->Modals().Displayer().DisplayedModal()->ActionButton());
    ASSERT_TRUE(WaitUntil([&] { return !scene.Manager().IsPaused(); }));
    RunTicks(20);
    // After the failure the offer is closed and the player can move. One more step towards the
    // rabbit has to open it again.
    step(SDL_SCANCODE_RIGHT);
    ASSERT_TRUE(WaitUntil([&] { return scene.Modals().DisplayedModal() != nullptr; }))
        << "the rabbit must be offered again after the failed request";
    RunTicks(20);
    // The first click accepts the offer and brings up a question, and the second one confirms it.
    // The modal is fetched again for each click, because another one may be on display by then.
    Click(scene.Modals().DisplayedModal()->ActionButton());
    RunTicks(10); // time for reading the question
    Click(scene.Modals().DisplayedModal()->ActionButton());

    // After the purchase the menu opens on the page with the items, with a modal on top of it.
    // That modal belongs to the menu's own displayer, not to the one of the scene.
    const ModalDisplayer& overMenu = *scene.Menu().modalDisplayer;
    ASSERT_TRUE(WaitUntil([&] {
        const Modal* modal = overMenu.DisplayedModal();
        return modal && modal->Owner().name == "CreateAccountModal";
    })) << ToastText();
    EXPECT_EQ(scene.Menu().CurrentPageData(), ZBPageData::ItemsPageData());
    EXPECT_FALSE(environment.EntityWithName("rabbit_for_sale"));
    RunTicks(20);
    // Closes only the modal. The menu must stay open below it and show the tab with the player's
    // own items, where the new rabbit belongs.
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return !overMenu.DisplayedModal(); }));
    RunTicks(10);
    const auto* items = dynamic_cast<TabbedPageContent*>(scene.Menu().Page().PageContent());
    ASSERT_TRUE(items && items->CurrentSubPageContent());
    EXPECT_EQ(items->CurrentSubPageContent()->Owner().name, SubPageData::MyItemsPageData);
    // The second Escape closes the menu and gives control back to the market, from where N leads
    // on to the level.
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([&] { return scene.Manager().ShouldAcceptPlayerInput(); }));
    RunTicks(10);
    Press(SDL_SCANCODE_N);
    EXPECT_TRUE(WaitUntil([this] { return Community() != nullptr; }));
}

} // namespace
} // namespace warren
