// Whichever way the player leaves an edited level, the game asks once what to do with the changes. Afterwards, backend,
// device and screen must agree.

#include "BuilderSceneFixture.h"

#include "backend/Worker.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/User.h"
#include "builder/operations/PlaceOperation.h"
#include "client/TestClient.h"
#include "level/LocalBuilderItemManager.h"
#include "server/Database.h"
#include "server/LocalBackend.h"
#include "shell/links/DeepLinks.h"
#include "shell/loading/SceneName.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/TextField.h"
#include "ui/pullout/PulloutPage.h"
#include "workshop/builder/EditFieldPanel.h"
#include "workshop/builder/EditLevelNamePanel.h"
#include "workshop/publishing/ValidationScene.h"

namespace warren {
namespace {

// Places one crate at a time, leaves the builder in many ways and compares what the screen, the
// backend's database and the device hold afterwards. Build places the crate, IsAsked waits for the
// question, and Stay or Reply responds to it. The helpers read the database directly, past the
// game, and look up the level by id, so a test that moves on to another level must update id
// first. Build requires equal crate counts on the screen and in the backend, so earlier crates
// must have reached the backend or been discarded before the next one is placed.
struct LeavingTest : BuilderSceneFixture {
    std::string id; // id of the edited level

    enum class Answer : uint8_t { Save, Discard };

    // Takes the ID from the opened level. Before that, the helpers that look up the level have
    // nothing to search for.
    void Begin(const std::string& serverUrl = {}) {
        ASSERT_NO_FATAL_FAILURE(OpenNewLevel(serverUrl));
        id = Builder().Visit()->level->id;
        RunTicks(20);
    }

    // -- Where the level is stored

    int CratesInBackend() {
        // Without a row for the level, the result is -1. No crate count equals it, so a comparison
        // with CratesOnScreen fails for a missing level.
        Database data(folder.Path() / "backend" / "backend.sqlite");
        Rows rows = data.Select("SELECT json ->> '$.objectCountByName.crate_wood' FROM levels WHERE id = ?", id);
        return rows.Next() ? static_cast<int>(rows.Integer(0)) : -1;
    }
    // Counts the levels of all users, so only the difference between two calls is meaningful.
    int LevelsInBackend() {
        Database data(folder.Path() / "backend" / "backend.sqlite");
        Rows rows = data.Select("SELECT count(*) FROM levels");
        return rows.Next() ? static_cast<int>(rows.Integer(0)) : -1;
    }
    int CratesOnScreen() {
        const auto crates = Visit()->definition->TileObjectsWithName("crate_wood");
        return static_cast<int>(crates.size());
    }
    bool IsKeptOnDevice() {
        // Comes before the lookup, because a file that the worker has yet to write or delete would
        // give the wrong answer.
        Worker::Instance().Finish();
        return std::filesystem::exists(*User::FileOf("edits/" + id));
    }

    // -- Actions of the player

    // Adds a crate that isn't saved yet. Ends in the builder or, with `isTried`, in the validation scene.
    void Build(bool isTried) {
        // Opens the level again if the previous round ended elsewhere, e.g. in the lobby or in
        // another level.
        if (!IsBuilding() || Visit()->level->id != id) {
            (void)app->Builder()->BuildLevel(id);
            ASSERT_TRUE(WaitUntil([this] { return IsBuilding() && Visit()->level->id == id; })) << Question();
        }
        ASSERT_EQ(Question(), "");
        // The tests expect the backend to gain exactly one crate after saving and none after
        // discarding. That holds only if both sides start out equal.
        ASSERT_EQ(CratesOnScreen(), CratesInBackend());
        const TileObjectPtr crate = LocalBuilderItemManager::GetTileObject("crate_wood");
        // Fills rows of 15, so that crates don't overlap: with 17 crates placed, the next one goes
        // to {17 % 15, 17 / 15} = {2, 1}.
        crate->startCoordinate = {CratesOnScreen() % 15, CratesOnScreen() / 15};
        Builder().Manager().Do(std::make_unique<PlaceOperation>(*crate));
        RunTicks(2);
        if (!isTried)
            return;
        NavBar().playButton->Click();
        ASSERT_TRUE(WaitUntil([this] { return Visit() && program->GetScene().Find<ValidationScene>(); }));
    }

    // Returns the name of the topmost modal, or an empty string if none is displayed. The tests
    // use it to identify a question and also to wait until it is gone.
    std::string Question() {
        const auto* displayer = ModalDisplayer::TopMostDisplayer(program->GetScene());
        const Modal* modal = displayer ? displayer->DisplayedModal() : nullptr;
        return modal ? modal->Owner().name : std::string();
    }
    // Accepts only the question about unsaved changes. With another modal, such as
    // LeaveWithEditsModal, the wait runs out and the result is false.
    bool IsAsked() {
        const bool isAsked = WaitUntil([this] { return Question() == "LeaveBuilderModal"; });
        RunTicks(8);
        return isAsked;
    }
    // Closes the question without choosing an answer, so the changes must remain as they were.
    void Stay() {
        PressKey(SDL_SCANCODE_ESCAPE);
        ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
        RunTicks(8);
    }
    // Needs a displayed modal. Save presses the action button, whose effect depends on the modal:
    // LeaveBuilderModal saves on the backend, while LeaveWithEditsModal leaves with the edits
    // stored on the device.
    void Reply(Answer response) {
        const Modal& question = *program->GetScene().Find<PulloutMenuScene>()->Modals().DisplayedModal();
        (response == Answer::Save ? question.ActionButton() : Child<Button>(question, "discard")).Click();
    }
};

// Tries nine ways, each from the builder and from the validation scene, which makes 18 rounds. In
// each round, the player first stays, then takes the same way again and replies.
TEST_F(LeavingTest, ChangingTheSceneAsksOnceAboutUnsavedChanges) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    // The first level becomes the target of the ways that lead to another level. The second one is
    // the level being edited.
    const std::string other = id;
    (void)app->Builder()->CreateLevel();
    ASSERT_TRUE(WaitUntil([&] { return Visit() && Visit()->level->id != other; }));
    id = Visit()->level->id;
    // Makes room for the levels that the rounds with "a new level" create.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE users SET memory = json_set(memory, '$.levelSlots', 100)");

    struct Way {
        const char* where;
        std::function<void()> go;
    };
    const Way ways[] = {
        {"a level of the kingdom", [this] { (void)app->Navigator().PlayKingdomLevel("forest_1"); }},
        {"the lobby", [this] { (void)app->Navigator().PlayKingdomLobby(); }},
        {"the same level, from the list", [this] { (void)app->Builder()->BuildLevel(id); }},
        {"the same level, to try it", [this] { (void)app->Builder()->TryLevel(id); }},
        {"another level", [&] { (void)app->Builder()->BuildLevel(other); }},
        {"another level, to try it", [&] { (void)app->Builder()->TryLevel(other); }},
        {"a new level", [this] { (void)app->Builder()->CreateLevel(); }},
        {"a link", [this] { app->Links().OnDeepLinkActivated("warren://build"); }},
        {"a level of this device", [this] { (void)app->Builder()->BuildLocalLevel("local"); }},
    };
    // The callback refers to this counter, so it is declared before the subscription and outlives
    // it.
    int arrivals = 0;
    const Subscription arrived = app->Transitioner().onSceneDidTransition.Add(
        [&arrivals](const std::string&, const std::string&) { ++arrivals; });

    int round = 0;
    for (const Way& way : ways) {
        // The answers follow the pattern save, discard, discard, save: 1 % 4 = 1 saves, 2 and 3
        // discard, 4 % 4 = 0 saves. So each way gets both answers, and from one way to the next
        // they swap between building and trying.
        for (const bool isTried : {false, true}) {
            // Each way to leave is tested with both answers: save and discard.
            const Answer response = ++round % 4 < 2 ? Answer::Save : Answer::Discard;
            SCOPED_TRACE(std::string(isTried ? "trying, to " : "building, to ") + way.where);
            ASSERT_NO_FATAL_FAILURE(Build(isTried));
            const int crates = CratesInBackend();
            const int levels = LevelsInBackend();
            // Comparing the pointer also reveals a switch to another visit of the same level,
            // which the level's ID wouldn't show.
            const BuilderContext* visit = Visit();
            way.go();
            ASSERT_TRUE(IsAsked());
            Stay();
            EXPECT_EQ(Visit(), visit);
            EXPECT_LE(LevelsInBackend(), levels) << "the new level must not be created before the player answers";
            EXPECT_TRUE(IsKeptOnDevice());

            way.go();
            ASSERT_TRUE(IsAsked());
            // Read right before the reply, so that only a later arrival counts. Waiting for a
            // different level wouldn't work, because some ways lead back to the same one.
            const int before = arrivals;
            Reply(response);
            ASSERT_TRUE(WaitUntil([&] { return arrivals > before && !app->Transitioner().IsTransitioning(); }))
                << Question() << ToastText();
            RunTicks(8);
            EXPECT_EQ(Question(), "");
            EXPECT_EQ(CratesInBackend(), response == Answer::Save ? crates + 1 : crates);
            EXPECT_FALSE(IsKeptOnDevice());
            // Several ways end in another scene or level, where the crates on the screen say
            // nothing about this level.
            if (Visit() && Visit()->level->id == id)
                EXPECT_EQ(CratesOnScreen(), CratesInBackend());
        }
    }
}

TEST_F(LeavingTest, LeavingSubmitsTheTypedName) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    Builder().Hud().editNamePanel->Display();
    // Sets the text without confirming it, so only leaving can submit the name.
    Builder().Hud().editNamePanel->GetComponent<EditFieldPanel>()->InputField().SetText("Home");
    app->Links().OnDeepLinkActivated("warren://kingdomLobby");
    EXPECT_TRUE(WaitUntil([this] { return app->Transitioner().SceneName() == SceneName::KingdomLobby; }));
    // Polls the database, because the name may be stored later than the lobby appears.
    EXPECT_TRUE(WaitUntil([this] {
        Database data(folder.Path() / "backend" / "backend.sqlite");
        Rows rows = data.Select("SELECT json ->> '$.name' FROM levels WHERE id = ?", id);
        return rows.Next() && rows.Text(0) == "Home";
    }));
}

// A level that can't be played, e.g. because a lever has no link, can't be saved on the backend.
TEST_F(LeavingTest, AnUnfinishedLevelIsKeptOnTheDevice) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    (void)app->Builder()->CreateLevel();
    // The first level may still be open for a while, so the wait compares the ID instead of just
    // checking for a visit.
    ASSERT_TRUE(WaitUntil([this] { return Visit() && Visit()->level->id != id; }));
    id = Visit()->level->id;
    ASSERT_NO_FATAL_FAILURE(Build(false));
    const TileObjectPtr lever = LocalBuilderItemManager::GetTileObject("lever_wood");
    lever->startCoordinate = {3, 3};
    Builder().Manager().Do(std::make_unique<PlaceOperation>(*lever));

    (void)app->Navigator().PlayKingdomLobby();
    // The lever prevents saving, so the game asks this question and not LeaveBuilderModal.
    ASSERT_TRUE(WaitUntil([this] { return Question() == "LeaveWithEditsModal"; })) << Question();
    RunTicks(8);
    Reply(Answer::Save);
    ASSERT_TRUE(WaitUntil([this] { return !Visit() && !app->Transitioner().IsTransitioning(); }));
    RunTicks(60);

    (void)app->Builder()->TryLevel(id); // opens the version on this device, not that of the backend
    ASSERT_TRUE(WaitUntil([this] { return Question() == "UnsavedEditsModal"; }))
        << "edits of a level that was never finished must be kept";
    RunTicks(8);
    // Restores the edits from the device: the crate that Build placed at {0, 0} and the lever at
    // {3, 3}.
    Click(Builder().Modals().DisplayedModal()->ActionButton());
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    EXPECT_EQ(Builder().Manager().EntityCount("lever_wood"), 1);
    EXPECT_EQ(CratesOnScreen(), 1);
}

TEST_F(LeavingTest, ClosingTheGameOrLoggingOutAsksAboutUnsavedChanges) {
    // Lets the game end by itself, which RunFrame reports with false. The loop gives up after
    // 20,000 frames with a pause of 1 ms each, i.e. after at least 20 s. Then a new game starts
    // and must return to the builder without being told to.
    const auto end = [this] {
        for (int i = 0; i < 20'000 && RunFrame(); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Close();
        Start();
        ASSERT_TRUE(WaitUntil([this] { return Visit(); })) << Message();
        RunTicks(20);
    };
    ASSERT_NO_FATAL_FAILURE(Begin());
    for (const bool isTried : {false, true}) {
        // Starting without crates, the backend has 1 after the first save and still 1 after
        // discarding and forgetting. The rounds with trying raise it to 2, and the save at the
        // logout to 3.
        for (const Answer response : {Answer::Save, Answer::Discard}) {
            ASSERT_NO_FATAL_FAILURE(Build(isTried));
            const int crates = CratesInBackend();
            program->Close();
            ASSERT_TRUE(IsAsked());
            Stay();
            program->Close();
            ASSERT_TRUE(IsAsked());
            Reply(response);
            ASSERT_NO_FATAL_FAILURE(end());
            EXPECT_EQ(CratesInBackend(), response == Answer::Save ? crates + 1 : crates);
            EXPECT_EQ(Question(), "");
        }
        ASSERT_NO_FATAL_FAILURE(Build(isTried));
        program->Close();
        ASSERT_TRUE(IsAsked());
        program->Close(); // the second time, the game closes without asking
        ASSERT_NO_FATAL_FAILURE(end());
        ASSERT_EQ(Question(), "UnsavedEditsModal");
        // Drops the kept edits. Otherwise the screen would have one crate more than the backend,
        // and the next Build would fail.
        Click(Child<Button>(*Builder().Modals().DisplayedModal(), "forget"));
        ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
        RunTicks(8);
    }
    ASSERT_NO_FATAL_FAILURE(Build(false));
    const int crates = CratesInBackend();
    (void)app->Logout();
    ASSERT_TRUE(IsAsked());
    Reply(Answer::Save);
    // Waits for the old visit to end first. Otherwise the next wait would succeed at once with the
    // level that is still open.
    ASSERT_TRUE(WaitUntil([this] { return !Visit(); }));
    ASSERT_TRUE(WaitUntil([this] { return Visit(); })) << "after the logout, the guest must return to the level";
    EXPECT_EQ(CratesInBackend(), crates + 1);
    EXPECT_EQ(CratesOnScreen(), crates + 1);
}

TEST_F(LeavingTest, LoggingInAsksAboutUnsavedChanges) {
    LocalBackend::Settings settings;
    // The database helpers read this folder, so the test's own backend must use it too. Creating
    // the backend here gives the test a port for the second client.
    settings.data.folder = folder.Path() / "backend";
    LocalBackend backend(settings);
    ASSERT_NO_FATAL_FAILURE(Begin(backend.Url()));
    const std::string builder = User::Current().id;
    TestClient other(backend.Port());
    other.LogInAsGuest();
    const std::string ada = other.SignUp("ada@example.org", folder.Path() / "backend");
    // Submits the login page and expects the question before the login takes effect, so the user
    // must still be the builder at the end.
    const auto logIn = [&](const std::string& password) {
        Builder().DisplayPulloutMenu(ZBPageData::LoginPageData());
        RunTicks(12);
        const Component& page = *Builder().Menu().Page().PageContent();
        Child<TextField>(page, "email").SetText("ada@example.org");
        Child<TextField>(page, "password").SetText(password);
        Child<Button>(page, "submit").Click();
        ASSERT_TRUE(IsAsked());
        EXPECT_EQ(User::Current().id, builder);
    };
    ASSERT_NO_FATAL_FAILURE(Build(false));
    const int crates = CratesInBackend();
    // The changes must be saved even though the login then fails.
    ASSERT_NO_FATAL_FAILURE(logIn("wrong horse"));
    Reply(Answer::Save);
    ASSERT_TRUE(WaitUntil([this] { return Builder().IsPulloutMenuDisplayed(); }));
    EXPECT_EQ(Builder().Menu().CurrentPageData(), ZBPageData::LoginPageData())
        << "the player must be able to enter the password again";
    EXPECT_EQ(CratesInBackend(), crates + 1);
    Builder().DismissPulloutMenu();

    ASSERT_NO_FATAL_FAILURE(Build(false));
    ASSERT_NO_FATAL_FAILURE(logIn("correct horse"));
    Stay();
    EXPECT_EQ(User::Current().id, builder);
    // After staying, the crate is still unsaved, so logging in asks again without another Build.
    // Discarding drops this crate, and the backend keeps crates + 1 from the first save.
    ASSERT_NO_FATAL_FAILURE(logIn("correct horse"));
    Reply(Answer::Discard);
    ASSERT_TRUE(WaitUntil([&] { return User::Current().id == ada && CanPlay(); })) << Question();
    EXPECT_EQ(CratesInBackend(), crates + 1);
    EXPECT_FALSE(IsKeptOnDevice());
}

TEST_F(LeavingTest, SavingOverANewerVersionWarnsFirst) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    ASSERT_NO_FATAL_FAILURE(Build(false));
    // Acts as another device: the changed hash makes the version on the backend differ from the
    // one that the builder knows. The crate count on the backend stays the same.
    const auto saveElsewhere = [this] {
        Level elsewhere = *Visit()->level;
        ++elsewhere.definitionHash;
        ASSERT_TRUE(Await(app->Client<ZBPRemoteLevelManager>().UpdateLevelContent(elsewhere, nullptr)).success);
    };
    const int crates = CratesInBackend();
    ASSERT_NO_FATAL_FAILURE(saveElsewhere());
    // The first click only warns and leaves the backend at its old count. The second click
    // overwrites the other version, which adds the crate.
    NavBar().saveButton->Click();
    EXPECT_TRUE(WaitUntil([this] { return ToastText().starts_with("This level was saved elsewhere"); }));
    EXPECT_EQ(CratesInBackend(), crates);
    NavBar().saveButton->Click();
    EXPECT_TRUE(WaitUntil([this] { return !Visit()->HasUnsavedChanges(); })) << ToastText();
    EXPECT_EQ(CratesInBackend(), crates + 1);

    // If the response to an earlier save was lost, the version on the backend is the player's own. The next save must
    // overwrite it without a warning.
    ASSERT_NO_FATAL_FAILURE(Build(false));
    // Brings the level up to date with the placed crate before it is sent. Sending it past the
    // save button leaves the builder unaware of the success, just like a lost response.
    ASSERT_TRUE(Builder().FinalizeLevelDefinition());
    ASSERT_TRUE(Await(app->Client<ZBPRemoteLevelManager>().UpdateLevelContent(*Visit()->level, nullptr, {},
                                                                              Visit()->HashesToReplace()))
                    .success);
    // The upload included the second crate, so Build finds 2 on both sides and places a third,
    // although the builder hasn't learned of the upload.
    ASSERT_NO_FATAL_FAILURE(Build(false));
    NavBar().saveButton->Click();
    EXPECT_TRUE(WaitUntil([this] { return !Visit()->HasUnsavedChanges(); })) << ToastText();
}

TEST_F(LeavingTest, SavingADeletedLevelCreatesItAgain) {
    ASSERT_NO_FATAL_FAILURE(Begin());
    ASSERT_NO_FATAL_FAILURE(Build(false));
    const std::string old = id;
    ASSERT_TRUE(Await(app->Client<ZBPRemoteLevelManager>().DeleteLevel(id, nullptr)).success);
    NavBar().saveButton->Click();
    ASSERT_TRUE(WaitUntil([this] { return !Visit()->HasUnsavedChanges(); })) << ToastText();
    // From here on, the helpers must look up the new level. For the old ID, CratesInBackend would
    // return -1.
    id = Visit()->level->id;
    EXPECT_NE(id, old);
    EXPECT_EQ(CratesInBackend(), 1);
    EXPECT_FALSE(IsKeptOnDevice());
    // The second save must update the level that the first one created, so the count under the
    // same ID goes from 1 to 2.
    ASSERT_NO_FATAL_FAILURE(Build(false));
    NavBar().saveButton->Click();
    ASSERT_TRUE(WaitUntil([this] { return !Visit()->HasUnsavedChanges(); })) << ToastText();
    EXPECT_EQ(CratesInBackend(), 2);
}

TEST_F(LeavingTest, WithoutAConnectionEditsAreKeptOnTheDevice) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "backend";
    auto backend = std::make_unique<LocalBackend>(settings);
    // The backend that starts later must be reachable at the same URL, so that the game finds the
    // edits it stored for this server.
    settings.http.port = backend->Port();
    ASSERT_NO_FATAL_FAILURE(Begin(backend->Url()));
    ASSERT_NO_FATAL_FAILURE(Build(false));
    // Taken from the screen, because the backend doesn't receive this crate.
    const int crates = CratesOnScreen();
    program->Close();
    ASSERT_TRUE(IsAsked());
    // Goes away between the question and the reply, so that saving fails and the game has to ask a
    // second question.
    backend.reset();
    Reply(Answer::Save);
    ASSERT_TRUE(WaitUntil([this] { return Question() == "LeaveWithEditsModal"; })) << ToastText();
    RunTicks(8);
    Reply(Answer::Save);
    for (int i = 0; i < 20'000 && RunFrame(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Close();

    backend = std::make_unique<LocalBackend>(settings);
    Start(backend->Url());
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
    RunTicks(20);
    ASSERT_EQ(Question(), "UnsavedEditsModal");
    // Accepts the kept edits, which must bring back the crate that was never saved on the backend.
    Click(Builder().Modals().DisplayedModal()->ActionButton());
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    EXPECT_EQ(CratesOnScreen(), crates);
}

} // namespace
} // namespace warren
