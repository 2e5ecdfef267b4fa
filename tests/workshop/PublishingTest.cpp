// Builds a level, publishes it, and lets another player play it.

#include "AuthorFixture.h"

#include "app/AnotherPlayer.h"
#include "app/community/CommunityPlayScene.h"
#include "app/community/SpectateScene.h"
#include "app/lobbies/KingdomLobbyScene.h"
#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "backend/records/UserData.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "server/Database.h"
#include "server/LocalBackend.h"
#include "shell/loading/SceneTransitioner.h"
#include "ui/TextField.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/LevelSaving.h"
#include "workshop/publishing/ValidationSceneNavBarKeyListener.h"

namespace warren {
namespace {

struct PublishingTest : AuthorFixture {
    // A failed request gives an empty level, so callers check IsValidated before they read the
    // validation.
    Level LevelOfBackend(const std::string& id) {
        const auto response = Await(app->Client<ZBPRemoteLevelManager>().BuildLevel(id, nullptr));
        return response.success ? response.success->responseObject : Level();
    }
};

TEST_F(PublishingTest, ALevelCanBeWonPublishedAndDeleted) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    ASSERT_NO_FATAL_FAILURE(Publish());
    RunTicks(20);
    // The notification is only checked for here. Back in the builder, the message panel must show
    // the same text.
    EXPECT_TRUE(std::ranges::none_of(program->GetScene().FindAll<NotificationPanel>(), [](const auto* panel) {
        return panel->IsDisplayedOrDisplaying() && panel->Text().Shown() == "Your level is out!";
    })) << "the open modal already says so";
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    RunTicks(40);
    PressKey(SDL_SCANCODE_B);
    ASSERT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); }));
    EXPECT_TRUE(Open<ZBPBuilderScene>()->Manager().CanUndo()) << "the undo history must be kept";
    EXPECT_FALSE(Open<ZBPBuilderScene>()->Manager().HasChanges());
    RunTicks(40);
    while (!Question().empty()) // closes the warning that the level is published
        PressKey(SDL_SCANCODE_ESCAPE, 20);

    EXPECT_EQ(Builder().Hud().messagePanel->Text().Shown(), "Your level is out!");

    const ScrollList* levels = OpenOwnLevels();
    ASSERT_TRUE(levels) << ToastText();
    Click(Child<Button>(*levels->CellAt(0), "StatsButton"));
    ASSERT_TRUE(WaitUntil([&] { return Child<Label>(*levels->CellAt(0), "number").Shown() == "0"; }));
    Click(Child<Button>(*levels->CellAt(0), "ReplaysButton"));
    // Nobody else has played the level yet, and the win of its author doesn't count as a replay to
    // watch.
    const Label& toast = Open<ZBPBuilderScene>()->Menu().Page().Toast().Text();
    EXPECT_TRUE(WaitUntil([&] { return toast.Shown() == "Out of replays, please try again later"; })) << toast.Shown();

    EXPECT_EQ(ZBPUserAppData::Current().publishedLevelsCount, 1);
    Click(Child<Button>(*levels->CellAt(0), "DeleteButton"));
    RunTicks(20);
    // Deleting has to be confirmed. The level was open in the builder, so the game then has to go
    // elsewhere, to the lobby of the kingdom.
    Click(Open<ZBPBuilderScene>()->Menu().Page().ActionSheet().PrimaryButton());
    ASSERT_TRUE(WaitUntil([this] { return Open<KingdomLobbyScene>(); }));
    EXPECT_EQ(ZBPUserAppData::Current().publishedLevelsCount, 0) << "the deleted level must no longer count";
}

TEST_F(PublishingTest, CancellingToLeaveReturnsToTheTagQuestion) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    WinWithAllGold();
    ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
    RunTicks(20);
    // The second attempt to leave comes while the question of the first is still open. It must not
    // add another question, so a single Escape is enough below to get back to the tags.
    for (int i = 0; i < 2; ++i) {
        (void)app->Navigator().PlayKingdomLobby();
        ASSERT_TRUE(WaitUntil([this] { return Question() == "LeaveBuilderModal"; })) << Question();
        RunTicks(20);
    }
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << Question();
    RunTicks(20);
    // Closing the tags as well gives control of the level back to the player.
    PressKey(SDL_SCANCODE_ESCAPE);
    const GameplayManager& level = Open<ValidationScene>()->Manager();
    EXPECT_TRUE(WaitUntil([&] { return level.ShouldAcceptPlayerInput(); }));
}

TEST_F(PublishingTest, PublishingCanBePostponedWithoutAnotherWin) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    WinWithAllGold();
    ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
    RunTicks(20);
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Open<ValidationScene>()->Manager().ShouldAcceptPlayerInput(); }));
    RunTicks(30);
    PressKey(SDL_SCANCODE_B);
    ASSERT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); }));
    RunTicks(40);
    // The builder goes straight to the tags, because the level hasn't changed since it was won.
    PressKey(SDL_SCANCODE_P);
    EXPECT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
}

TEST_F(PublishingTest, TheAuthorSeesStatsAndReplaysOfAnotherPlayer) {
    // WinWithAllGold takes this as a number of ticks, which makes the recorded replay longer.
    constexpr int LongEnoughToWatch = 300;
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    // Both games connect to this one server, which is how the level, the statistics and the replay
    // get from one player to the other.
    const LocalBackend backend(settings);
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3, backend.Url()));
    ASSERT_NO_FATAL_FAILURE(Publish());
    const std::string level = Open<ValidationScene>()->LevelId();

    AnotherPlayer<PublishingTest> other;
    // Everything in here has to go through his, since a call without it would act on the author's
    // game.
    ASSERT_NO_FATAL_FAILURE(other.Play([&](PublishingTest& his) {
        his.Start(backend.Url());
        ASSERT_TRUE(his.WaitUntil([&] { return his.CanPlay(); })) << his.Message();
        (void)his.app->Navigator().PlayCommunityLevel("newest");
        ASSERT_TRUE(his.WaitUntil([&] { return his.Open<CommunityPlayScene>(); })) << his.ToastText();
        ASSERT_EQ(his.Open<CommunityPlayScene>()->LevelId(), level);
        his.RunTicks(30);
        his.WinWithAllGold(LongEnoughToWatch);
        ASSERT_TRUE(his.WaitUntil([&] {
            if (his.Question() == "RewardModal") // random rewards may come before the modal for the win
                his.PressKey(SDL_SCANCODE_SPACE);
            return his.Question() == "WinLevelModal";
        })) << his.ToastText();
        his.RunTicks(40);
        // U votes for the level, which the author later sees as one up vote, and Space goes on to
        // another level.
        his.PressKey(SDL_SCANCODE_U);
        his.PressKey(SDL_SCANCODE_SPACE);
        ASSERT_TRUE(his.WaitUntil([&] {
            const auto* next = his.Open<CommunityPlayScene>();
            return next && next->LevelId() != level;
        })) << his.ToastText();
    }));

    // The author's game still shows the modal about the published level.
    RunTicks(20);
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    RunTicks(40);
    const ScrollList* levels = OpenOwnLevels();
    ASSERT_TRUE(levels) << ToastText();
    Click(Child<Button>(*levels->CellAt(0), "StatsButton"));
    // Each statistic has its own element with a label called "number", so the label is searched
    // within that element.
    const auto number = [&](const char* of) {
        return Child<Label>(Child<Element>(*levels->CellAt(0), of), "number").Shown();
    };
    // Waiting for one value is enough, since the others are read once the statistics have arrived.
    // One player who has won makes 100% wins.
    ASSERT_TRUE(WaitUntil([&] { return number("players") == "1"; })) << number("players");
    EXPECT_EQ(number("wins"), "100%");
    EXPECT_EQ(number("up_votes"), "1");
    Click(Child<Button>(*levels->CellAt(0), "ReplaysButton"));
    ASSERT_TRUE(WaitUntil([this] { return Open<SpectateScene>(); })) << ToastText();
    EXPECT_EQ(Open<SpectateScene>()->LevelId(), level);
    Close();

    // The game was closed while spectating, but a restart has to lead back to the level being
    // built.
    Start(backend.Url());
    EXPECT_TRUE(WaitUntil([this] { return Visit(); })) << "the game must resume building, not spectating";
}

TEST_F(PublishingTest, TheMessageIsBelowTheButtonsOnUprightScreens) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    // The window changes while the scene is already open, so the layout has to adapt to it within
    // a few ticks.
    SDL_SetWindowSize(SDL_GetWindowFromID(1), 360, 640);
    RunTicks(4);
    const Rect buttons =
        program->GetScene().Find<ValidationSceneNavBarKeyListener>()->GetComponent<Element>()->RectOnCanvas();
    const auto panels = program->GetScene().FindAll<NotificationPanel>();
    const auto message = std::ranges::find_if(panels, &NotificationPanel::IsDisplayedOrDisplaying);
    ASSERT_NE(message, panels.end());
    // On the canvas, y grows upwards. The message is below the buttons if its upper edge is less
    // than their lower edge.
    EXPECT_LT((*message)->GetComponent<Element>()->RectOnCanvas().YMax(), buttons.y);
}

TEST_F(PublishingTest, PublishingCanBeRetriedWithoutAnotherWin) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    // The pointer allows the test to stop the server and to start another one later.
    auto backend = std::make_unique<LocalBackend>(settings);
    // The next server reuses the port and the folder. It is therefore reached at the address that
    // the game already has, and it still knows the player and the level.
    settings.http.port = backend->Port();
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3, backend->Url()));
    WinWithAllGold();
    ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
    RunTicks(20);
    // The same modal is used before and after the failure, so it has to stay open in between.
    const Modal& tags = *Open<ValidationScene>()->Modals().DisplayedModal();
    // The tag is chosen only once, and the second attempt to publish goes without choosing again.
    Click(*Child<ToggleGroup>(tags, "tags").Toggles()[1]);
    // The server is gone before the click, so the request to publish can't succeed.
    backend.reset();
    Click(tags.ActionButton());
    EXPECT_TRUE(WaitUntil([this] { return ToastText() == "No connection. Your level is kept on this device."; }))
        << ToastText();
    // The pause shows that the modal stays open after the failure rather than closing a little
    // later.
    RunTicks(60);
    ASSERT_EQ(Question(), "TagLevelModal");

    backend = std::make_unique<LocalBackend>(settings);
    Click(tags.ActionButton());
    EXPECT_TRUE(WaitUntil([this] { return Question() == "LevelPublishedModal"; })) << ToastText();
}

// The win is saved whether the level has unsaved changes or not.
TEST_F(PublishingTest, AWinIsSavedEvenWithoutPublishing) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    const std::string id = Open<ValidationScene>()->LevelId();
    // Wins, declines to publish and tries to leave. The test calls this twice: first with unsaved
    // changes, then without any.
    const auto leaveAfterWin = [&](int ticks) {
        WinWithAllGold(ticks);
        ASSERT_TRUE(WaitUntil([this] { return Question() == "TagLevelModal"; })) << ToastText();
        RunTicks(20);
        PressKey(SDL_SCANCODE_ESCAPE);
        const BuilderContext& visit = *Open<ValidationScene>()->Visit();
        // Without unsaved changes, the win is saved on its own, and leaving has to wait for that.
        // With unsaved changes, it's saved along with them, so there's nothing to wait for yet.
        ASSERT_TRUE(WaitUntil([&] { return Question().empty() && (visit.HasChanges() || !visit.hasUnsavedWin); }));
        (void)app->Navigator().PlayKingdomLevel("forest_1");
    };
    ASSERT_NO_FATAL_FAILURE(leaveAfterWin(0));
    // The new level has unsaved changes, so the game asks before it leaves. The action button then
    // saves the level together with the win.
    ASSERT_TRUE(WaitUntil([this] { return Question() == "LeaveBuilderModal"; }));
    RunTicks(20);
    Click(Open<ValidationScene>()->Modals().DisplayedModal()->ActionButton());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << ToastText();
    const Level first = LevelOfBackend(id);
    ASSERT_TRUE(first.IsValidated());

    // Another track is started on purpose, so that the check below proves that opening the scene
    // changes the music.
    program->Sound().PlayMusic("music_lobby");
    (void)app->Navigator().PlaySharedLevel(first.sharingToken); // the player's own level
    ASSERT_TRUE(WaitUntil([this] { return Open<ValidationScene>(); })) << ToastText();
    RunTicks(30);
    EXPECT_EQ(program->Sound().Music(), "music_builder");
    ASSERT_EQ(Question(), "TagLevelModal") << "the player must still be able to publish the level";
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    RunTicks(20);
    PressKey(SDL_SCANCODE_H);
    EXPECT_TRUE(WaitUntil([this] { return Open<ValidationScene>()->Manager().hintModule.IsActive(); }));
    PressKey(SDL_SCANCODE_H);
    EXPECT_TRUE(WaitUntil([this] { return !Open<ValidationScene>()->Manager().hintModule.IsActive(); }));
    RunTicks(30);
    // The 100 additional ticks make this replay longer than the first one, so that the two can be
    // told apart below.
    ASSERT_NO_FATAL_FAILURE(leaveAfterWin(100));
    // This time nothing but the win was new, and it's already saved, so the game leaves without a
    // question.
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Question();
    const Level second = LevelOfBackend(id);
    ASSERT_TRUE(second.IsValidated());
    // The longer duration proves that the second win has replaced the first one on the server.
    EXPECT_GT(second.validation->replay->tickDuration, first.validation->replay->tickDuration);
}

TEST_F(PublishingTest, PublishingAfterSavingAWinCausesNoConflict) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    // The reference isn't const because the test changes the definition of the open level below.
    BuilderContext& visit = *Open<ValidationScene>()->Visit();
    Open<ValidationScene>()->GetComponent<LevelSaving>()->Save();
    // The save has to be complete before the definition changes, so that the server holds the text
    // without the space.
    ASSERT_TRUE(WaitUntil([&] { return !visit.HasUnsavedChanges(); })) << ToastText();
    // The space goes behind the opening brace, so {"a":1} would become { "a":1}. The text differs
    // from the saved one but means the same, so publishing must not take it for somebody else's
    // change.
    visit.level->jsonDefinition.insert(1, " "); // an older version may have formatted the JSON differently
    ASSERT_NO_FATAL_FAILURE(Publish());
}

TEST_F(PublishingTest, ALevelDeletedElsewhereCanStillBePublished) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path() / "theirs";
    const LocalBackend backend(settings);
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3, backend.Url()));
    // The test works on the file of the running server, so the game doesn't learn that its level
    // is gone.
    Database data(settings.data.folder / "backend.sqlite");
    data.Transaction([&] { data.Run("DELETE FROM levels WHERE owner IS ?", User::Current().id); });
    ASSERT_NO_FATAL_FAILURE(Publish());
    data.Transaction([&] {
        // The query looks for the owner rather than the level's id, so it also finds a level that
        // was stored anew under another id.
        EXPECT_TRUE(
            data.Select("SELECT 1 FROM levels WHERE owner IS ? AND published IS NOT NULL", User::Current().id).Next());
    });
}

TEST_F(PublishingTest, AnOpenLevelCanBeRenamedAndDeletedInTheMenu) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3));
    PressKey(SDL_SCANCODE_B);
    ASSERT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); }));
    ScrollList* levels = OpenOwnLevels();
    ASSERT_TRUE(levels) << ToastText();
    const Canvas& canvas = Open<ZBPBuilderScene>()->GetCanvas();
    for (const SDL_Scancode key : {SDL_SCANCODE_UP, SDL_SCANCODE_UP, SDL_SCANCODE_RETURN, SDL_SCANCODE_RETURN})
        PressKey(key, 10); // closes the level and opens it again
    ASSERT_TRUE(canvas.Selected());
    // The selection must be back on the button after reopening, so that the menu can still be used
    // with the keyboard.
    EXPECT_EQ(canvas.Selected()->name, "PlayButton");
    const ZBPBuilderScene& scene = *Open<ZBPBuilderScene>();
    // This has to be a copy, because a reference would follow a change of the name and the
    // comparison below would prove nothing.
    const std::string name = scene.Visit()->level->name;
    Click(Child<Button>(*levels->CellAt(0), "RenameButton"));
    RunTicks(5);
    auto& field = Child<TextField>(*levels->CellAt(0), "field");
    field.SetText("Hole");
    // The event carries both the scancode and the key symbol, and the key is released two ticks
    // later. This one Escape must only end the editing: the menu stays open, the field disappears,
    // and "Hole" is dropped.
    SDL_Event escape = EventOf(SDL_KEYDOWN);
    escape.key.keysym = {.scancode = SDL_SCANCODE_ESCAPE, .sym = SDLK_ESCAPE, .mod = 0, .unused = 0};
    escape.key.state = SDL_PRESSED;
    SDL_PushEvent(&escape);
    RunTicks(2);
    PushKey(SDL_SCANCODE_ESCAPE, false);
    RunTicks(30);
    EXPECT_TRUE(scene.IsPulloutMenuDisplayed());
    EXPECT_FALSE(field.Owner().IsActive());
    EXPECT_EQ(scene.Visit()->level->name, name);

    Click(Child<Button>(*levels->CellAt(0), "RenameButton"));
    RunTicks(5);
    field.SetText("Home");
    // Raising the event ends the editing directly, without a key, and this time the new name is
    // accepted.
    field.onEndEdit.Raise("Home");
    EXPECT_TRUE(WaitUntil([&] { return scene.Visit()->level->name == "Home"; }));
    RunTicks(30);

    // Unsaved changes are what would normally make the game ask before leaving, so the deletion
    // below is only a meaningful test with them.
    ASSERT_TRUE(scene.Visit()->HasUnsavedChanges());
    Click(Child<Button>(*levels->CellAt(0), "DeleteButton"));
    RunTicks(20);
    Click(scene.Menu().Page().ActionSheet().PrimaryButton());
    ASSERT_TRUE(WaitUntil([this] { return Open<KingdomLobbyScene>(); }))
        << "a deleted level needs no saving, but the game asks " << Question();
    const KingdomLobbyScene& lobby = *Open<KingdomLobbyScene>();
    EXPECT_TRUE(WaitUntil([&lobby] { return lobby.IsPulloutMenuDisplayed(); }));
    EXPECT_TRUE(lobby.Manager().Environment().IsSpawnComplete())
        << "the menu pauses the game, so it must not open before the level is set up";
}

TEST_F(PublishingTest, AnotherLevelSlotCanBeBought) {
    Start();
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    // The player has to exist on the server first, which is why the game starts before this. The
    // statement sets the gold of all users in the test's own database.
    Database(folder.Path() / "backend" / "backend.sqlite")
        .Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 150)");
    const Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    // Creates levels until the server refuses one, which means that all slots are taken. The next
    // attempt in the game then has to offer another slot.
    while (Await(app->Client<ZBPRemoteLevelManager>().CreateLevel(level, nullptr)).success)
        continue;
    (void)app->Builder()->CreateLevel();
    const PulloutMenuScene& scene = *PlayScene();
    ASSERT_TRUE(WaitUntil([&] { return scene.IsPulloutMenuDisplayed(); })) << ToastText();
    RunTicks(40);
    const PulloutActionSheet& offer = scene.Menu().Page().ActionSheet();
    EXPECT_TRUE(offer.Text().Shown().find("100") != std::string::npos) << offer.Text().Shown();
    Click(offer.PrimaryButton());
    EXPECT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); })) << scene.Menu().Page().Toast().Text().Shown();
    // The slot costs 100, so 50 of the 150 gold remain.
    EXPECT_EQ(UserData::Current().inventory.gold, 50);
}

TEST_F(PublishingTest, ADamagedLevelDoesNotOpenTheValidationScene) {
    ASSERT_NO_FATAL_FAILURE(OpenNewLevel());
    const auto visit = ZBPSceneTransitioner::BeginVisit(*Builder().Visit()->level);
    // A single brace isn't valid JSON, so the level can't be loaded.
    visit->level->jsonDefinition = "{";
    ZBPSceneTransitioner::TransitionToValidationScene(*app, visit);
    // There's no waiting here: the transition must be refused at once, with the builder still open
    // and a message shown.
    EXPECT_TRUE(IsBuilding());
    EXPECT_NE(ToastText(), "");
}

TEST_F(PublishingTest, AWinWithoutAllGoldDoesNotCount) {
    ASSERT_NO_FATAL_FAILURE(BuildLevel(2));
    Walk({SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, SDL_SCANCODE_UP,
          SDL_SCANCODE_UP});
    ASSERT_TRUE(WaitUntil([this] { return Open<ValidationScene>()->Manager().gameState->HasEnded(); }));
    // The level first ends and then starts over by itself. Waiting for both makes sure that a
    // question about tags would have had its chance to appear.
    ASSERT_TRUE(WaitUntil([this] { return !Open<ValidationScene>()->Manager().gameState->HasEnded(); }));
    EXPECT_EQ(Question(), "");
}

} // namespace
} // namespace warren
