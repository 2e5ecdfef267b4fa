// Wins and loses levels by keyboard, and checks what remains if the program is killed.

#include "AppFixture.h"
#include "AuthorsMoves.h"
#include "InProject.h"

#include "app/community/EncounterScene.h"
#include "app/menu/play/ProgressCells.h"
#include "app/modals/rewards/RewardModal.h"
#include "app/navigation/ZBPSceneTransitioner.h"
#include "backend/Worker.h"
#include "backend/items/RemoteUserQuestManager.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/UserData.h"
#include "engine/RecordFile.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/PortalSpawnComponent.h"
#include "presentation/camera/ZBCamera.h"
#include "server/Database.h"
#include "server/HttpServer.h"
#include "server/LocalBackend.h"
#include "shell/Toast.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "shell/modals/SystemModals.h"
#include "simulation/entities/items/QuestTargetComponent.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Picture.h"
#include "ui/pullout/PulloutPage.h"

#include <future>
#include <limits>

namespace warren {
namespace {

struct KingdomPlayTest : AppTest {
    // Looks the scene up on each call, so tests can go on using it after a change of level. It
    // needs a play scene: PlayScene() must not be null.
    GameplayManager& Manager() { return PlayScene()->Manager(); }

    void OpenFirstLevel(const std::string& serverUrl = {}) {
        Start(serverUrl);
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }

    // CanPlay() can be true while the rabbit is still arriving, so tests that move or compare
    // positions wait for this as well.
    bool AwaitFirstMove() {
        return WaitUntil([this] { return Manager().Environment().IsSpawnComplete(); });
    }

    // The key is down for one tick, so that the game sees it held. No tick follows the release
    // here; the caller's next one does.
    void Press(SDL_Scancode key) {
        PushKey(key, true);
        RunTicks(1);
        PushKey(key, false);
    }

    // Gives the name of the modal's owner, or an empty string if there is no play scene or no
    // modal. It sees only the modals of the play scene, not those of app->Modals().
    std::string Offer() {
        const Modal* modal = PlayScene() ? PlayScene()->Modals().DisplayedModal() : nullptr;
        return modal ? modal->Owner().name : std::string();
    }

    void WinFirstLevel() { Win("01_hop_to_it"); }

    // Repeats the recorded round of the level's author, which wins.
    void Win(const std::string& file) {
        // Only works for level files that carry a recorded replay in their validation.
        const auto level = ReadRecord<Level>(InProject("content/levels/" + file + ".json"));
        ASSERT_TRUE(level) << level.Error();
        // The first callback advances the game by a frame, the second tells when the round is
        // over.
        ASSERT_TRUE(PlayLikeItsAuthor(
            PlayScene()->Play().Game(), *level->validation->replay->GetReplay(), [this] { return RunFrame(); },
            [this] { return Manager().gameState->HasEnded(); }));
        // A round that has ended may also be lost, so the result is checked separately.
        EXPECT_EQ(Manager().gameState->roundResult.endResult, EndResult::Win);
        RunTicks(1);
    }

    // A failed request gives a default record instead of a failed assertion, so callers notice it
    // only by the values they compare.
    UserLevelData KnownToBackend(std::string levelId) {
        const auto response = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel(std::move(levelId), nullptr));
        return response.success ? *response.success->responseObject.userLevelData : UserLevelData();
    }
};

TEST_F(KingdomPlayTest, CanRestartAtAnyTime) {
    OpenFirstLevel();
    ASSERT_TRUE(AwaitFirstMove());
    const Vector2 start = Manager().Environment().localPlayer->WorldCenter();
    // Press() runs one tick itself, so R goes down 1, 2, 6 and 13 ticks after the move began: from
    // the very start of the hop to well after it.
    for (const int ticksAfterMove : {0, 1, 5, 12}) {
        Press(SDL_SCANCODE_RIGHT);
        RunTicks(ticksAfterMove);
        const int attempt = Manager().gameState->roundResult.attempt;
        Press(SDL_SCANCODE_R);
        RunTicks(3);
        EXPECT_EQ(Manager().gameState->roundResult.attempt, attempt + 1);
        EXPECT_EQ(Manager().Environment().localPlayer->WorldCenter(), start);
        ASSERT_TRUE(WaitUntil([this] { return Manager().ShouldAcceptPlayerInput(); }));
        // The new round starts where spawning is complete instead of repeating the arrival. The
        // wait above also leaves the game ready for the next pass.
        EXPECT_EQ(Manager().Environment().gameplayTick, LevelEnvironment::SpawnCompleteTick);
    }
}

TEST_F(KingdomPlayTest, RabbitEntersThroughAPortalAndCanChangeItsSkinWhileMoving) {
    // Finds the view anew on each call, because this test goes on to a second level, with a player
    // of its own.
    const auto rabbit = [this]() -> SceneObject& {
        return PlayScene()->Play().Stage().GetView().FindView(*Manager().Environment().localPlayer)->Owner();
    };
    OpenFirstLevel();
    EXPECT_FALSE(rabbit().GetComponent<PortalSpawnComponent>()->IsPlaying());
    WinFirstLevel();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
    // Checked before AwaitFirstMove(), while the rabbit is still arriving. In the first level the
    // same component must be idle.
    EXPECT_TRUE(rabbit().GetComponent<PortalSpawnComponent>()->IsPlaying());

    ASSERT_TRUE(AwaitFirstMove());
    Press(SDL_SCANCODE_LEFT);
    // Without a hop in progress the change of skin below would not be tested in motion.
    ASSERT_FALSE(PlayScene()->Play().Game().IsPlayerAtRest());
    PlayScene()->Play().SetOutfit({"fire", ""});
    EXPECT_EQ(rabbit().GetComponent<FigureComponent>()->ActiveRig()->Skin().name, "fire");
}

TEST_F(KingdomPlayTest, LevelListMarksTheNextLevel) {
    OpenFirstLevel();
    const KingdomContext& context = KingdomContext::Instance();
    const std::string packId = context.GetFirstKingdomLevelPackId();
    const std::vector<std::string>& levels = context.levelPackIndexById.Find(packId)->levels;
    WinElsewhere(packId, levels.size() - 1);
    PlayScene()->DisplayPulloutMenu(ZBPageData::PlayPageData());
    // Joins the names of the marked rows. Comparing the result with a single name thus also proves
    // that no other row is marked, and an empty string means no mark at all.
    const auto marked = [](const auto& rows) {
        std::string names;
        for (const CellView* row : rows) {
            if (Child<Picture>(*row, "next").IsActiveAndEnabled())
                names += Child<Label>(*row, "Text").Shown();
        }
        return names;
    };
    const Scene& scene = program->GetScene();
    const std::string next = context.GetDisplayNameForLevel(levels[1], "");
    // The rows are searched again on each try, since the list may still be filling.
    EXPECT_TRUE(WaitUntil([&] { return marked(scene.FindAll<LevelProgressCell>()) == next; }));
    const std::string realm = context.GetDisplayNameForRealmId(context.RealmId(), true);
    EXPECT_EQ(PlayScene()->Menu().Page().TitleText().Shown(), realm);

    // While the realm is open, the mark belongs to the level's row alone. Clicking the realm's row
    // collapses it, and the mark must move up to it.
    EXPECT_EQ(marked(scene.FindAll<RealmProgressCell>()), "");
    for (const RealmProgressCell* row : scene.FindAll<RealmProgressCell>()) {
        if (Child<Label>(*row, "Text").Shown() == realm)
            row->GetComponent<Button>()->Click();
    }
    EXPECT_TRUE(WaitUntil([&] { return marked(scene.FindAll<RealmProgressCell>()) == realm; }))
        << "a collapsed realm must show the mark of its next level";
}

TEST_F(KingdomPlayTest, ZoomStaysWhenTheRoundRestarts) {
    OpenFirstLevel();
    ASSERT_TRUE(AwaitFirstMove());
    const ZBCamera& camera = PlayScene()->Play().Stage().Camera();
    // Space stays down across the restart. The view must keep its height although the round is a
    // new one.
    PushKey(SDL_SCANCODE_SPACE, true);
    RunTicks(10);
    const float fromAfar = camera.GetView().halfHeight;
    Press(SDL_SCANCODE_R);
    RunTicks(10);
    EXPECT_EQ(camera.GetView().halfHeight, fromAfar);
    PushKey(SDL_SCANCODE_SPACE, false);
    RunTicks(10);
    // Holding Space shows 1.5 times the usual height: 9 from afar would be 6 after the release.
    // The exact comparison needs the zoom to have finished within the ten ticks.
    EXPECT_EQ(camera.GetView().halfHeight, fromAfar / 1.5f);
}

TEST_F(KingdomPlayTest, RestartsAutomaticallyAfterALoss) {
    OpenFirstLevel();
    ASSERT_TRUE(AwaitFirstMove());
    WalkIntoTheWater();
    ASSERT_TRUE(WaitUntil([this] { return Manager().gameState->HasEnded(); }));
    EXPECT_EQ(Manager().gameState->roundResult.endResult, EndResult::Lose);
    // The keys come right after the loss, one tick apart. Neither may end the new round or make it
    // active.
    Press(SDL_SCANCODE_R);
    Press(SDL_SCANCODE_RIGHT);
    RunTicks(18);
    // Only a lower bound, so the test does not depend on how many restarts these ticks contain.
    EXPECT_GT(Manager().gameState->roundResult.attempt, 1);
    EXPECT_FALSE(Manager().gameState->HasEnded());
    EXPECT_FALSE(Manager().IsRoundActive());
}

TEST_F(KingdomPlayTest, SmallLevelIsAlwaysFullyVisible) {
    OpenFirstLevel();
    ASSERT_TRUE(AwaitFirstMove());
    const ZBCamera& camera = PlayScene()->Play().Stage().Camera();
    const CoordinateBounds& land = Manager().Environment().Definition().Bounds();
    // Halved only after the conversion, so that half tiles survive: bounds from 0 to 5 have their
    // middle at 2.5.
    const Vector2 middle = (land.min + land.max).ToVector2() * 0.5f;
    EXPECT_EQ(camera.GetView().center, middle);
    Press(SDL_SCANCODE_RIGHT);
    RunTicks(30);
    // The hop has moved the rabbit, but the camera must not have followed.
    EXPECT_EQ(camera.GetView().center, middle);
}

TEST_F(KingdomPlayTest, WonLevelLeadsToTheNextAndCanBeSkippedLater) {
    // CanPlay() comes first, so that the level is only asked of a scene that is there.
    const auto isAt = [this](std::string_view level) { return CanPlay() && PlayScene()->LevelId() == level; };
    OpenFirstLevel();
    WinFirstLevel();
    ASSERT_TRUE(WaitUntil([&] { return isAt("forest_2"); })) << Message();

    const auto back = app->Navigator().PlayKingdomLevel("forest_1");
    ASSERT_TRUE(WaitUntil([&] { return isAt("forest_1"); })) << Message();
    // No move has been made yet, so this gold comes from the earlier win.
    EXPECT_EQ(Manager().gameState->goldIndexesFound.size(), 3u);
    ASSERT_TRUE(AwaitFirstMove());
    // The level has been won before, so N goes on without winning it again.
    Press(SDL_SCANCODE_N);
    EXPECT_TRUE(WaitUntil([&] { return isAt("forest_2"); })) << Message();
}

// The closed menu keeps its page. When the menu opens again, the page must show the levels that were won in between.
TEST_F(KingdomPlayTest, ReopenedMenuShowsNewWins) {
    OpenFirstLevel();
    // True if at least one row shows a coin as its third picture, which stands for a level with
    // all its gold.
    const auto isThereAllGold = [this] {
        return std::ranges::any_of(program->GetScene().FindAll<LevelProgressCell>(), [](const LevelProgressCell* row) {
            return Child<Picture>(*row, "third").GetSprite()->name == "coin";
        });
    };
    PlayScene()->DisplayPulloutMenu(ZBPageData::PlayPageData());
    // Rows must exist before the check below, which would also hold for an empty list.
    ASSERT_TRUE(WaitUntil([this] { return !program->GetScene().FindAll<LevelProgressCell>().empty(); }));
    EXPECT_FALSE(isThereAllGold());
    PlayScene()->DismissPulloutMenu();
    ASSERT_TRUE(WaitUntil([this] { return !PlayScene()->IsPulloutMenuDisplayed(); }));
    RunTicks(20);

    WinFirstLevel();
    // No page is named this time, so the menu comes back with the one it kept.
    PlayScene()->DisplayPulloutMenu();
    EXPECT_TRUE(WaitUntil(isThereAllGold));
    RunTicks(30);
    Click(Child<Button>(PlayScene()->Menu().Page(), "go_on"));
    EXPECT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
}

TEST_F(KingdomPlayTest, PackPresentComesBeforeTheNextLevel) {
    OpenFirstLevel();
    WinElsewhere("forest_pack_1", 1);
    // A fatal failure inside a helper only leaves that helper. This macro stops the test as well.
    ASSERT_NO_FATAL_FAILURE(GoTo("luck_of_the_clover"));
    ASSERT_NO_FATAL_FAILURE(Win("luck_of_the_clover"));
    ASSERT_TRUE(WaitUntil([this] { return Offer() == "RewardModal"; }));
    // The cast relies on the name checked just before. The reference is kept because the modal is
    // asked again after the key press.
    const Ref<RewardModal> present = static_cast<RewardModal*>(PlayScene()->Modals().DisplayedModal());
    RunTicks(15);
    Press(SDL_SCANCODE_SPACE);
    ASSERT_TRUE(WaitUntil([&] { return present->IsComplete(); }));
    RunTicks(5);
    // The first press completes the present, the second leaves it. The ticks before each press
    // give the modal time to take the key.
    Press(SDL_SCANCODE_SPACE);
    const std::string& next = KingdomContext::Instance().levelPackIndexById.Find("forest_pack_2")->levels.front();
    EXPECT_TRUE(WaitUntil([&] { return CanPlay() && PlayScene()->LevelId() == next; })) << Message();
}

// The last level of a pack leads to a present, which needs the backend. Going on without the backend would lose the
// present.
TEST_F(KingdomPlayTest, EndOfPackWaitsForTheBackendOrRestarts) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "backend";
    auto backend = std::make_unique<LocalBackend>(settings);
    OpenFirstLevel("http://127.0.0.1:" + std::to_string(backend->Port()));
    ASSERT_NO_FATAL_FAILURE(GoToEndOfKingdom());
    // Stops the backend only after the last level has opened, so the request that N leads to finds
    // nobody.
    backend.reset();
    Press(SDL_SCANCODE_N);
    ASSERT_TRUE(WaitUntil([this] { return Message() == "NoInternetModal"; }));
    RunTicks(10);
    // Closing the message must give the level back to the player, still the same one.
    Press(SDL_SCANCODE_ESCAPE);
    EXPECT_TRUE(WaitUntil([this] { return Manager().ShouldAcceptPlayerInput(); }));
    EXPECT_EQ(PlayScene()->LevelId(), "snow_5");
}

TEST_F(KingdomPlayTest, LeadsOutOfAWithdrawnRealm) {
    OpenFirstLevel();
    // Withdraws the realm behind the game's back, once the level is open. Going on after the win
    // then finds no realm to continue in.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE content SET published = NULL WHERE kind = 'realm' AND id = 'forest'");
    WinFirstLevel();
    EXPECT_TRUE(WaitUntil([this] {
        const SceneTransitioner& scenes = app->Transitioner();
        // The name alone is not enough: the test also waits for the transition to finish.
        return scenes.SceneName() == SceneName::KingdomLobby && !scenes.IsTransitioning();
    }));
}

TEST_F(KingdomPlayTest, GuestIsInvitedOnceInTheEleventhLevel) {
    OpenFirstLevel();
    const std::vector<std::string>& levels =
        KingdomContext::Instance().levelPackIndexById.Find("forest_pack_1")->levels;
    // Index 10 is the eleventh level.
    ASSERT_NO_FATAL_FAILURE(GoTo(levels.at(10)));
    ASSERT_TRUE(WaitUntil([this] { return Offer() == "CreateAccountModal"; }));
    EXPECT_TRUE(Manager().IsPaused());
    RunTicks(10);
    Press(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Manager().ShouldAcceptPlayerInput(); }));
    // A restart of the same level must not bring the invitation back.
    Press(SDL_SCANCODE_R);
    ASSERT_TRUE(WaitUntil([this] { return Manager().ShouldAcceptPlayerInput(); }));
    EXPECT_EQ(Offer(), "");
}

TEST_F(KingdomPlayTest, EncounterComesBeforeTheNextLevel) {
    OpenFirstLevel();
    // Sets the counter in the backend's own record, which spares winning the levels before. It
    // must happen before the win that is to lead to the encounter.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE users SET memory = json_set(memory, '$.levelsSinceEncounter', 5)");
    WinFirstLevel();
    ASSERT_TRUE(WaitUntil([this] {
        return program->GetScene().Find<EncounterScene>() && !app->Transitioner().IsTransitioning();
    })) << Message();
    Press(SDL_SCANCODE_N);
    EXPECT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
}

TEST_F(KingdomPlayTest, LastLevelLeadsToLevelsOfOtherPlayers) {
    OpenFirstLevel();
    ASSERT_NO_FATAL_FAILURE(GoToEndOfKingdom());
    // There is no next level to go to, so N brings a modal, and accepting that leads to the
    // community levels.
    Press(SDL_SCANCODE_N);
    ASSERT_TRUE(WaitUntil([this] { return Offer() == "KingdomCompleteModal"; }));
    EXPECT_EQ(PlayScene()->Modals().DisplayedModal()->HeaderText().Shown(), "The whole kingdom!");
    RunTicks(10);
    Press(SDL_SCANCODE_RETURN);
    EXPECT_TRUE(WaitUntil([this] { return app->Transitioner().SceneName() == SceneName::CommunityPlay; }));
}

TEST_F(KingdomPlayTest, LevelIsPausedUnderAMessage) {
    OpenFirstLevel();
    PlayScene()->DisplayPulloutMenu();
    RunTicks(30);
    // This displayer belongs to the app, not to the play scene, so its message stays when the menu
    // below it closes. The level must then remain paused because of the message alone.
    ModalDisplayer& messages = app->Modals().Displayer();
    messages.DisplayModal(messages.Create("ErrorModal"));
    PlayScene()->DismissPulloutMenu();
    RunTicks(30);
    EXPECT_FALSE(PlayScene()->IsPulloutMenuDisplayed());
    EXPECT_TRUE(Manager().IsPaused());
}

TEST_F(KingdomPlayTest, ContinuesWithoutBackendAndSendsTheWinLater) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    auto backend = std::make_unique<LocalBackend>(settings);
    // Keeps the port, so that the backend started later is found at the address which the game was
    // given.
    settings.http.port = backend->Port();
    const std::string url = "http://127.0.0.1:" + std::to_string(backend->Port());
    OpenFirstLevel(url);
    backend.reset();
    WinFirstLevel();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
    ASSERT_TRUE(AwaitFirstMove());
    // A move and a restart make an unfinished round in the second level, which the backend must
    // learn of as well.
    Press(SDL_SCANCODE_RIGHT);
    RunTicks(10);
    Press(SDL_SCANCODE_R);
    EXPECT_EQ(Message(), "");
    Close();

    backend = std::make_unique<LocalBackend>(settings);
    Start(url);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // An empty folder means that everything has been sent. Only then do the backend's answers
    // below tell whether the win arrived.
    ASSERT_TRUE(WaitUntil([] { return std::filesystem::is_empty(*User::FileOf("unsent")); }));
    EXPECT_FALSE(KnownToBackend("forest_1").wonAt.empty());
    EXPECT_GE(KnownToBackend("forest_2").plays, 1);
}

// The backend accepts every request, but never responds.
TEST_F(KingdomPlayTest, ContinuesSoonIfTheBackendNeverResponds) {
    patience = PatienceOfPlayer;
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    auto backend = std::make_unique<LocalBackend>(settings);
    const int port = backend->Port();
    OpenFirstLevel("http://127.0.0.1:" + std::to_string(port));
    // The port must be free before the silent server can take it.
    backend.reset();
    std::promise<void> end;
    // Shared, since several requests may wait for the end at the same time.
    const std::shared_future<void> isOver = end.get_future();
    const HttpServer silent({.port = port}, [isOver](const IncomingRequest&) {
        isOver.wait();
        return OutgoingResponse();
    });
    for (const auto& [round, next] :
         {std::pair("01_hop_to_it", "forest_2"), std::pair("02_crate_expectations", "forest_3")}) {
        const auto begin = std::chrono::steady_clock::now();
        Win(round);
        EXPECT_TRUE(WaitUntil([&] { return CanPlay() && PlayScene()->LevelId() == next; })) << Message();
        // The limit includes playing the round itself.
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(20)) << next;
        // Reads both ways: on the way to forest_2 there must be a toast, on the way to forest_3
        // there must be none.
        EXPECT_EQ(ToastText().empty(), std::string_view(next) == "forest_3") << "the player must be told only once";
        // Removes the first toast, so that any text in the second pass is a new one.
        Toast::Dismiss();
        ASSERT_TRUE(AwaitFirstMove());
    }
    // Releases the waiting handlers before the server goes out of scope, as they could not return
    // otherwise.
    end.set_value();
}

TEST_F(KingdomPlayTest, EachTreeCountsOnceForAQuest) {
    OpenFirstLevel();
    RemoteUserQuestManager& quests = app->Client<RemoteUserQuestManager>();
    const auto quest = [&] { return Await(quests.GetUserQuests({})).success->responseObject.userQuests.at(0); };
    quest(); // the first request creates the quests
    // Has no WHERE, so whichever quest the backend lists first asks for five trees. It must run
    // before the level opens, for the game to meet the changed quest.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE userQuests SET json = json_set(json, '$.type', 'COLLIDE_WITH_ITEMS', '$.requiredAmount', 5, "
             "'$.metadata', json('{\"entityName\":\"tree\"}'))");
    const auto hop = [this](std::initializer_list<SDL_Scancode> keys) {
        ASSERT_TRUE(AwaitFirstMove());
        for (const SDL_Scancode key : keys) {
            Press(key);
            // Lets one hop finish before the next key.
            RunTicks(30);
        }
    };
    const auto counts = [this] { // whether the tree beside the ferry counts for the quest
        const LevelEntity& tree = *Manager().Environment().EntityWithObjectId("YA");
        return tree.Owner().GetComponent<QuestTargetComponent>()->Counts();
    };
    GoTo("ferry_godmother");
    std::string shown;
    // Joins all messages, so the later comparison with "1/5" also proves that the progress was
    // shown once and not repeated.
    const Subscription cues = Manager().Environment().onCue.Add([&shown](const Cue& cue) {
        if (cue.kind == Cue::Kind::Message)
            shown += cue.name;
    });
    ASSERT_TRUE(AwaitFirstMove());
    ASSERT_TRUE(WaitUntil(counts));
    EXPECT_EQ(shown, "") << "the progress must not be shown before a tree has counted";
    hop({SDL_SCANCODE_UP, SDL_SCANCODE_RIGHT});
    // The tree has been hit and must not count again in this round.
    EXPECT_FALSE(counts());
    EXPECT_EQ(shown, "1/5");
    // Leaves the level, after which the backend must know of exactly one tree.
    GoTo("cookie_jar");
    EXPECT_TRUE(WaitUntil([&] { return quest().completedAmount == 1; }));
}

TEST_F(KingdomPlayTest, CountersStopAtTheLargestInteger) {
    constexpr int32_t Most = std::numeric_limits<int32_t>::max();
    OpenFirstLevel();
    Database data(folder.Path() / "backend" / "backend.sqlite");
    data.Run("UPDATE users SET data = json_set(data, '$.inventory.gold', ?)", Most);
    // Uses ?1 twice, so one bound value fills both counters. Both start at 2147483647, where
    // adding even 1 would overflow.
    data.Run("UPDATE userLevelData SET json = json_set(json, '$.plays', ?1, '$.timePlayed', ?1)", Most);
    const auto response = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
    ASSERT_TRUE(response.success);
    ZBPSceneTransitioner::TransitionToKingdomPlayScene(*app, response.success->responseObject);
    // Proves that the old scene has gone. Otherwise the wait below could be satisfied by it at
    // once.
    ASSERT_FALSE(CanPlay());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    WinFirstLevel();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
    EXPECT_EQ(UserData::Current().inventory.gold, Most);
    EXPECT_EQ(KnownToBackend("forest_1").timePlayed, Most);
}

TEST_F(KingdomPlayTest, SkipsUnreadableLevel) {
    OpenFirstLevel();
    auto response = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
    ASSERT_TRUE(response.success);
    // Valid JSON, but its tiles are a number, so no level can be made of it.
    response.success->responseObject.level.jsonDefinition = R"({"tiles": 7})";
    ZBPSceneTransitioner::TransitionToKingdomPlayScene(*app, response.success->responseObject);
    // The scene opens without a game state. Keys pressed now must do no harm, though there is no
    // round for them to act on.
    ASSERT_TRUE(WaitUntil([this] { return PlayScene() && !Manager().gameState; }));
    for (const SDL_Scancode key : {SDL_SCANCODE_R, SDL_SCANCODE_H, SDL_SCANCODE_T, SDL_SCANCODE_K})
        Press(key);
    EXPECT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
}

// The backend is away when the level is won, and the program is killed before anything is written to disk.
TEST_F(KingdomPlayTest, KeepsAWinUntilTheBackendHasIt) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    auto backend = std::make_unique<LocalBackend>(settings);
    settings.http.port = backend->Port();
    const std::string url = "http://127.0.0.1:" + std::to_string(backend->Port());
    OpenFirstLevel(url);
    backend.reset();
    std::promise<bool> diskAnswers;
    (void)Worker::Instance().Run<bool>([&diskAnswers] { return diskAnswers.get_future().get(); });
    WinFirstLevel();
    const auto unsent = *User::FileOf("unsent");
    const auto leftBehind = folder.Path() / "left_behind";
    // Takes a copy of what a program killed at this moment would leave behind.
    std::filesystem::copy(unsent, leftBehind);
    // Lets the worker go on, so that the game can continue and close in the ordinary way.
    diskAnswers.set_value(true);
    EXPECT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; })) << Message();
    Close();
    // Swaps the folder as it is after the orderly end for the copy, while the game is closed. The
    // old one has to go first, as a rename cannot replace a folder that has files in it.
    std::filesystem::remove_all(unsent);
    std::filesystem::rename(leftBehind, unsent);

    backend = std::make_unique<LocalBackend>(settings);
    Start(url);
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    ASSERT_TRUE(WaitUntil([] { return std::filesystem::is_empty(*User::FileOf("unsent")); }));
    const UserLevelData known = KnownToBackend("forest_1");
    EXPECT_FALSE(known.wonAt.empty());
    // The win was sent from the copy and must count as a single round.
    EXPECT_EQ(known.plays, 1);
}

} // namespace
} // namespace warren
