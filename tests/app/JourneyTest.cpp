// Plays the whole kingdom on an upright phone, with one finger: lobbies, gates, presents and levels, which are won with
// the moves of their hints. At unfavourable moments the game is killed, and continues on this device or another one.
//
//     WARREN_JOURNEY=1 build/release/tests/app_tests --gtest_filter='JourneyTest.*'
//
// plays in real time, and lists how long the player was blocked, and by what.

#include "BlockedPlayer.h"
#include "InProject.h"
#include "LobbyFixture.h"
#include "WithAdministrator.h"

#include "app/community/EncounterScene.h"
#include "app/gameplay/GameplaySceneNavBarKeyListener.h"
#include "app/lobbies/CutsceneActions.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/Device.h"
#include "engine/RecordFile.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/TextField.h"
#include "ui/pullout/PulloutPage.h"

#include <cstdlib>
#include <iostream>
#include <set>

namespace warren {
namespace {

// Plays the game from sign-up to the final message by repeating `GoOn`, which waits until nothing
// blocks the player and then does one thing: answer a message, hop in a lobby, play a level or
// skip an encounter. Every frame passes through `RunTick`, which also measures how long the player
// is blocked and watches for repeated cutscenes. `won`, `told` and `moments` outlive the killed
// games, so what a restarted game shows is compared with what the player had already reached.
// After a kill the current step is abandoned, and the next `GoOn` looks at the new game afresh.
struct JourneyTest : WithAdministrator<LobbyTest> {
    static constexpr float Patience = 10; // seconds for which the player may be blocked
    static constexpr auto Email = "eve@example.org";

    const bool isMeasured = std::getenv("WARREN_JOURNEY") != nullptr;
    TemporaryFolder secondDevice;
    // The winning round of each level by level id, taken from the replay in its validation.
    std::map<std::string, Replay> rounds;
    std::set<std::string> won;
    std::set<std::string> entered; // level packs whose gates the player has entered
    // Counts headlines, gates and gems under one key each; a second appearance is a failure. The
    // test also ends by finding the last headline here.
    std::map<std::string, int> told;
    // The message that was answered last, so that one which stays open over several calls is
    // counted once.
    Ref<const Modal> answered;
    // Owning the last cutscene keeps its address from being reused, so comparing pointers can't
    // mistake a new cutscene for it.
    std::shared_ptr<Cutscene> seen;
    std::map<std::string, int> moments; // how often each kind of moment has occurred
    HeldTime held;
    bool isElsewhere = false; // whether the player uses the second device
    // The moments at which the game is killed, such as the first present. `true` means that the player goes on with the
    // other device.
    const std::map<std::pair<std::string, int>, bool> deaths = {
        {{"gift", 1}, false},     {{"win", 8}, true},   {{"cutscene", 9}, false}, {{"gift", 4}, true},
        {{"cutscene", 14}, true}, {{"win", 30}, false}, {{"win", 36}, true},      {{"gift", 8}, false},
    };
    // Sorted by duration, with room for equal ones, so the list comes out from the shortest to the
    // longest.
    std::multimap<float, std::string> waits;
    std::chrono::steady_clock::time_point frameEnd = std::chrono::steady_clock::now();

    JourneyTest() {
        width = 390;
        height = 844;
        Device::PlayPhone();
        for (const auto& file : std::filesystem::directory_iterator(InProject("content/levels"))) {
            if (file.path().extension() != ".json")
                continue;
            const auto level = ReadRecord<Level>(file.path());
            EXPECT_TRUE(level) << level.Error();
            // Relies on each level file having a validation with a replay, as the journey has no
            // other way to win a level.
            rounds.emplace(level->id, *level->validation->replay->GetReplay());
        }
    }
    // These settings are static and would otherwise turn later tests in the same process into
    // phone tests.
    ~JourneyTest() override {
        Device::MobileOverride = false;
        Device::SelectionEnabled = true;
    }

    std::string Where() { return app->Transitioner().SceneName() + (Play() ? " " + Play()->LevelId() : ""); }
    GameplayScene* Play() { return program->GetScene().Find<GameplayScene>(); }

    bool RunTick(float delta = MainLoop::FixedDelta) {
        // Both are read before the frame, because `Advance` sets the time back to 0 when the block
        // ends. If it was 1.5 before and is 0 after, a wait of 1.5 seconds is noted with the old
        // cause.
        const float before = held.Seconds();
        const std::string why = held.Describe();
        if (!RunFrame(delta))
            return false;
        held.Advance(*app, delta);
        if (before > 0 && held.Seconds() == 0)
            waits.emplace(before, why + "until " + Where());
        if (const auto* lobby = program->GetScene().Find<LobbyScene>(); lobby && lobby->queuedCutscene)
            ExpectOnce(lobby->queuedCutscene);
        EXPECT_LT(held.Seconds(), Patience) << held.Describe() << Where();
        // `EXPECT_LT` only reports, so the result has to stop the callers, which would otherwise
        // wait forever for a player who stays blocked.
        return held.Seconds() < Patience;
    }
    // Runs a frame, four times as fast as in real time, unless the test measures how long the player is blocked.
    bool RunOn() {
        constexpr float Haste = 4;
        // Frames are due 32 ms apart. After a slow frame, the schedule restarts from now instead
        // of catching up with a burst of frames.
        frameEnd = std::max(frameEnd + std::chrono::milliseconds(32), std::chrono::steady_clock::now());
        isMeasured ? std::this_thread::sleep_until(frameEnd)
                   : std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // The time of blocks is summed from this delta, so `Patience` counts seconds of the game,
        // even when the test runs faster than real time.
        return RunTick(MainLoop::FixedDelta * (isMeasured ? 1 : Haste));
    }
    void Run(int ticks) {
        while (ticks-- > 0)
            ASSERT_TRUE(RunTick()) << Where();
    }

    // Takes pixels counted from the bottom left, while SDL wants fractions of the window counted
    // from the top. On 390 x 844, the pixel (195, 211) becomes (0.5, 0.75).
    void PushFinger(Uint32 type, Vector2 pixel) {
        SDL_Event event = EventOf(type);
        // Press, motion and release must carry the same id to count as one finger.
        event.tfinger.fingerId = 1;
        event.tfinger.x = pixel.x / static_cast<float>(width);
        event.tfinger.y = 1 - pixel.y / static_cast<float>(height);
        SDL_PushEvent(&event);
    }
    // The press also contains the whole stroke, and the release only lifts the finger at its end.
    // A swipe to the right goes from (195, 281) to (255, 281).
    void PushSwipe(Direction direction, bool isDown) {
        constexpr float Stroke = 60;
        const Vector2 from = {static_cast<float>(width) / 2, static_cast<float>(height) / 3};
        const Vector2 to = from + DirectionExtensions::ToVector2(direction) * Stroke;
        if (isDown)
            PushFinger(SDL_FINGERDOWN, from);
        PushFinger(isDown ? SDL_FINGERMOTION : SDL_FINGERUP, to);
    }
    void Tap(const Component& control) {
        const Element& element = *control.GetComponent<Element>();
        // From canvas units to pixels; `PushFinger` flips y, so it must not be flipped here.
        const Vector2 pixel = element.MiddleOnCanvas() * element.GetCanvas()->PixelsPerUnit();
        PushFinger(SDL_FINGERDOWN, pixel);
        Run(2);
        PushFinger(SDL_FINGERUP, pixel);
        Run(10);
    }

    // Whether the player can do something. In a level, this is already possible while the curtain opens.
    bool IsThere() {
        const std::string_view cause = FindBlocker(*app);
        return cause.empty() || (cause == "arrival" && PlayScene());
    }

    // -- Killing the game

    bool IsKilledAt(const std::string& moment) {
        // Counts before looking, so the first gift is number 1. The counts go on across kills, so
        // "win" 8 is the eighth win of the journey, whichever device it happens on.
        const auto death = deaths.find({moment, ++moments[moment]});
        if (death == deaths.end())
            return false;
        Kill();
        // `true` picks the device that isn't in use: the second one at first, and the original one
        // again the next time.
        GoOnWith(death->second ? (isElsewhere ? folder : secondDevice) : (isElsewhere ? secondDevice : folder));
        // Tells the caller to return at once, since scenes and modals it refers to belong to the
        // closed game.
        return true;
    }

    // Kills the game: only the files that it has written until now remain.
    void Kill() {
        // The files are copied while the game still runs, because closing it regularly may write
        // more. The copy then replaces the folder, which undoes such writes.
        const TemporaryFolder left;
        const std::filesystem::path device = (isElsewhere ? secondDevice : folder).Path();
        std::error_code ignored; // the game may replace a file while it is copied
        // Visits a folder before its contents, so the target folder exists when its files are
        // copied.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(device, ignored)) {
            const std::filesystem::path copy = left.Path() / entry.path().lexically_relative(device);
            if (entry.is_directory(ignored))
                std::filesystem::create_directories(copy, ignored);
            else
                std::filesystem::copy_file(entry.path(), copy, ignored);
        }
        Close();
        std::filesystem::remove_all(device);
        std::filesystem::copy(left.Path(), device, std::filesystem::copy_options::recursive);
    }

    void GoOnWith(const TemporaryFolder& device) {
        // Compares addresses, so the argument must be one of the fixture's two folders and not a
        // copy.
        isElsewhere = &device == &secondDevice;
        // Has to be determined before `Start`, as the game writes into this folder. Only the first
        // visit to the second device needs a login.
        const bool isNew = isElsewhere && std::filesystem::is_empty(device.Path());
        DataFolder::Override(device.Path());
        // The block that was being measured ended with the killed game.
        held = {};
        // Both devices talk to the same backend, through which progress gets from one to the
        // other.
        Start(backend->Url());
        program->framesPerPicture = 1000; // almost no drawing, which would take time
        ASSERT_TRUE(WaitUntil([this] { return IsThere(); })) << Message();
        if (isNew)
            LogIn();
    }

    void LogIn() {
        PlayScene()->DisplayPulloutMenu(ZBPageData::LoginPageData());
        Run(20);
        const Component& page = *PlayScene()->Menu().Page().PageContent();
        for (const auto& [field, text] : {std::pair("email", Email), std::pair("password", Password)}) {
            Tap(Child<TextField>(page, field));
            SDL_Event event = EventOf(SDL_TEXTINPUT);
            // `copy` writes no terminating zero, so one byte is left free and the rest of the
            // event's text must already be zero.
            std::string_view(text).copy(event.text.text, sizeof(event.text.text) - 1);
            SDL_PushEvent(&event);
            Run(2);
        }
        Tap(Child<Button>(page, "submit"));
        ASSERT_TRUE(WaitUntil([] { return User::Current().email == Email; }));
    }

    // -- Messages and animations

    void ExpectOnce(const std::string& what) {
        EXPECT_EQ(++told[what], 1) << what << " must be shown only once, but appeared again in " << Where();
    }

    void ExpectOnce(const std::shared_ptr<Cutscene>& cutscene) {
        // A queued cutscene is seen in many frames in a row, but its parts may be counted only
        // once.
        if (std::exchange(seen, cutscene) == cutscene)
            return;
        for (const Cutscene::Actions* part : {&cutscene->actions, &cutscene->asides}) {
            for (const auto& action : *part) {
                // The prefixes keep apart a gate and a gem that have the same portal.
                if (const auto* gate = dynamic_cast<const AnimatePortalWallOpenAction*>(action.get()))
                    ExpectOnce("gate " + gate->portalId);
                if (const auto* gem = dynamic_cast<const AnimatePortalGemGetAction*>(action.get()))
                    ExpectOnce("gem " + gem->portalId);
            }
        }
    }

    // -- What the player does

    // Runs until the player can do something, then does it. Presses the buttons of all messages.
    void GoOn() {
        while (!IsThere()) {
            // Only the frame in which a cutscene begins counts as a moment; otherwise one cutscene
            // would count once per frame.
            const bool wasInCutscene = FindBlocker(*app) == "cutscene";
            ASSERT_TRUE(RunOn());
            if (!wasInCutscene && FindBlocker(*app) == "cutscene" && IsKilledAt("cutscene"))
                return;
        }
        // Messages come first, because they lie over the lobby or level and would take its input.
        for (const ModalDisplayer* displayer : program->GetScene().FindAll<ModalDisplayer>()) {
            if (const Modal* modal = displayer->DisplayedModal())
                return Answer(*modal);
        }
        if (auto* lobby = program->GetScene().Find<LobbyScene>())
            return HopOn(*lobby);
        if (PlayScene())
            return PlayLevel();
        if (program->GetScene().Find<EncounterScene>())
            return Tap(*program->GetScene().Find<GameplaySceneNavBarKeyListener>()->skipButton);
        FAIL() << "the player can't continue in " << Where();
    }

    void Answer(const Modal& modal) {
        if (answered != &modal) {
            answered = &modal;
            // The kill comes before the headline is counted and the button is pressed, so the gift
            // may appear again after the restart without counting as a repetition.
            if (modal.Owner().name == "RewardModal" && IsKilledAt("gift"))
                return;
            ExpectOnce(modal.HeaderText().Shown());
        }
        Tap(modal.ActionButton());
    }

    // If the player was led directly into a pack, leaves the level first, and enters the pack through its gate.
    void PlayLevel() {
        const std::string levelId = PlayScene()->LevelId();
        const std::string packId = KingdomContext::Instance().GetLevelPackIdForLevelId(levelId);
        // `NextGate` alone adds to `entered`, so a pack that the game led into by itself isn't in
        // it yet.
        if (!entered.contains(packId)) {
            Tap(*program->GetScene().Find<GameplaySceneNavBarKeyListener>()->realmButton);
            return;
        }
        // This is where a win that got lost in a kill would show up.
        ASSERT_FALSE(won.contains(levelId)) << levelId << " was opened again after the player won it";
        const GameplayManager& manager = PlayScene()->Manager();
        // Repeats the recorded round: the first callback runs a frame, the second tells when the
        // round is over, and the last turns moves into swipes.
        ASSERT_TRUE(PlayLikeItsAuthor(
            PlayScene()->Play().Game(), rounds.at(levelId), [this] { return RunTick(); },
            [&manager] { return manager.gameState->HasEnded(); },
            {3, [this](Direction direction, bool isDown) { PushSwipe(direction, isDown); }}));
        ASSERT_EQ(manager.gameState->roundResult.endResult, EndResult::Win) << levelId;
        // With less than all three pieces of gold, the packs couldn't be completed in gold at the
        // end.
        ASSERT_EQ(manager.gameState->goldIndexesFound.size(), 3u) << levelId;
        const auto& things = manager.Environment().Definition().ObjectCountByName();
        // The gem portal must be in the last level of a pack and in no other.
        EXPECT_EQ(things.Find("gem_portal") != nullptr,
                  levelId == KingdomContext::Instance().GetLastLevelIdInPack(packId))
            << levelId;
        // Noted before a possible kill, so the restarted game is expected to know of this win too.
        won.insert(levelId);
        (void)IsKilledAt("win");
    }

    // The first gate with levels behind it that aren't won yet.
    std::string NextGate() {
        const KingdomContext& context = KingdomContext::Instance();
        for (const std::string& realmId : context.kingdomIndex.realms) {
            for (const std::string& packId : context.realmIndexById.Find(realmId)->levelPacks) {
                const auto& levels = context.levelPackIndexById.Find(packId)->levels;
                // Also true for a pack without levels, which is therefore passed over.
                if (std::ranges::all_of(levels, [this](const auto& id) { return won.contains(id); }))
                    continue;
                // The way to another realm takes several calls. In the lobby of a finished realm
                // the portal to the kingdom is next, in the kingdom lobby the gate of the next
                // realm, and in that realm's lobby the gate of the pack.
                if (program->GetScene().Find<KingdomLobbyScene>())
                    return LinkedRealmComponent::GetTileObjectIdForRealmId(realmId);
                if (context.RealmId() != realmId)
                    return Play()->Manager().Environment().EntityWithName("portal_ground_kingdom")->Id();
                // The pack is marked when its gate becomes the goal, some hops before the player
                // gets there.
                entered.insert(packId);
                return LinkedLevelPackComponent::GetTileObjectIdForLevelPackId(packId);
            }
        }
        return {};
    }

    // Makes a single hop. Gate and way are found anew for the next one, as messages, cutscenes or
    // a kill may come in between.
    void HopOn(LobbyScene& lobby) {
        const LevelEnvironment& environment = lobby.Manager().Environment();
        const std::string gate = NextGate();
        const LevelEntity* portal = environment.EntityWithObjectId(gate);
        ASSERT_TRUE(portal) << gate;
        const std::vector<Direction> way = WayInto(environment, *portal);
        ASSERT_FALSE(way.empty()) << "no way to " << gate;
        const Coordinate from = *NearestCoordinate(environment.localPlayer);
        PushSwipe(way.front(), true);
        Run(1);
        PushSwipe(way.front(), false);
        constexpr int LongestHop = 60;
        for (int tick = 0; tick < LongestHop; ++tick) {
            ASSERT_TRUE(RunTick());
            // The hop has led to something else, such as a message or another scene, which the
            // next `GoOn` deals with.
            if (!FindBlocker(*app).empty() || lobby.Modals().DisplayedModal() ||
                program->GetScene().Find<LobbyScene>() != &lobby)
                return;
            // The nearest coordinate already changes in mid-air, so the rabbit must also have come
            // to rest before the next swipe.
            if (environment.localPlayer && NearestCoordinate(environment.localPlayer) != from &&
                lobby.Play().Game().IsPlayerAtRest())
                return;
        }
        FAIL() << "the rabbit didn't move in " << Where();
    }
};

TEST_F(JourneyTest, WholeKingdomCanBePlayedWithOneFinger) {
    // Qualified, because this class has a `Play` of its own that hides the inherited one.
    WithAdministrator::Play();
    ASSERT_NO_FATAL_FAILURE(SignUp(Email));
    ASSERT_TRUE(Await(app->Client<RemoteUserManager>().Login(Email, Password, nullptr)).success);
    while (!told.contains("The whole kingdom!"))
        ASSERT_NO_FATAL_FAILURE(GoOn());
    // `rounds` was read from the level folder, so a level file that no gate leads to fails here.
    EXPECT_EQ(won.size(), rounds.size());
    for (const auto& [packId, pack] : KingdomContext::Instance().levelPackProgressById)
        EXPECT_EQ(pack->progressState, ProgressState::GoldCompleted) << packId;
    for (const auto& [seconds, why] : waits)
        if (isMeasured && seconds > 2.5f)
            std::cout << std::fixed << std::setprecision(1) << seconds << " s: " << why << "\n";
}

} // namespace
} // namespace warren
