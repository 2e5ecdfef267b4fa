// Who can open the screens for administrators, and what happens to unsaved changes when something fails.

#include "AdminFixture.h"

#include "admin/managers/AdminLevelBar.h"
#include "backend/ContentManagers.h"
#include "backend/kingdom/RemoteKingdomManager.h"
#include "backend/kingdom/RemoteRealmManager.h"
#include "core/Device.h"
#include "server/Database.h"
#include "shell/BuilderNavigator.h"
#include "shell/Program.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/NotificationPolling.h"
#include "ui/Review.h"
#include "ui/panels/DropdownPanel.h"

namespace warren {
namespace {

// Opens the managers as a player, as an administrator and on phones, and checks what they show and
// what becomes of entered text. Most tests go through the same buttons as a person, while changes
// by somebody else are sent straight to the backend behind the open page. Several tests stop the
// backend to make a request fail, and BringBackendBack starts it again on the same data. The steps
// within a test build on each other, because each press acts on the page that the one before it
// has left open.
struct ManagerScenesTest : AdminTest {
    // The menu must be out and show the login. Either alone would not mean that the player is
    // being asked.
    bool IsAskedToLogIn() {
        return Screen()->IsPulloutMenuDisplayed() && Screen()->Menu().CurrentPageData() == ZBPageData::LoginPageData();
    }

    void BringBackendBack(int port) {
        LocalBackend::Settings settings;
        settings.data.folder = serverFolder.Path();
        settings.data.admins = {Admin};
        // The running game still uses the old address, so the port must be the same. With the same
        // folder, the records are there again too.
        settings.http.port = port;
        backend = std::make_unique<LocalBackend>(std::move(settings));
    }
};

TEST_F(ManagerScenesTest, OtherPlayersOnlySeeTheLogin) {
    Play();
    for (const char* name : {"KingdomManagerScene", "StoreManagerScene", "RewardManagerScene",
                             "BuilderItemManagerScene", "BuilderGroupManagerScene"}) {
        ASSERT_NO_FATAL_FAILURE(Open(name));
        EXPECT_TRUE(IsAskedToLogIn()) << name;
        // The login alone isn't enough: no record may have been listed behind it.
        EXPECT_EQ(Child<ScrollList>(Screen()->GetCanvas().Root(), "list").Count(), 0) << name;
    }
    (void)app->Builder()->CreateLevel();
    ASSERT_TRUE(WaitUntil(
        [this] { return !app->Transitioner().IsTransitioning() && !app->Builder()->VisitedLevelId().empty(); }));
    EXPECT_FALSE(program->GetScene().Find<AdminLevelBar>())
        << "only administrators may see these buttons in the builder";
}

TEST_F(ManagerScenesTest, UnsavedChangesSurviveAnExpiredSession) {
    ASSERT_NO_FATAL_FAILURE(Play());
    ASSERT_NO_FATAL_FAILURE(SignUp(Admin));
    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    Press("Log in"); // the page has filled in the address and the password
    ASSERT_TRUE(WaitUntil([this] { return Shows("1. Garden"); }));
    Settle();
    Press("1. Garden");
    Write("Name", "Orchard");
    // Ends the session behind the game's back, so the save is the first to find out.
    Database(serverFolder.Path() / "backend.sqlite").Run("DELETE FROM sessions");
    Press("Save");
    ASSERT_TRUE(IsAskedToLogIn());
    Write(Child<TextField>(Screen()->Menu(), "password"), Password);
    Press("Log in");
    ASSERT_TRUE(WaitUntil([this] { return !Screen()->IsPulloutMenuDisplayed(); }));
    RunTicks(20);
    // The name isn't entered again, so this can only succeed if the page has kept it through the
    // login.
    Press("Save");
    EXPECT_TRUE(Shows("Orchard")) << ToastText();

    GoBack();
    // There is no music in the managers. Once they are left for the lobby, both the music and the
    // check for notifications must be running again.
    EXPECT_EQ(app->GetProgram().Sound().Music(), "");
    GoBack();
    ASSERT_TRUE(WaitUntil([this] { return Lobby<KingdomLobbyScene>() != nullptr; }));
    EXPECT_EQ(app->GetProgram().Sound().Music(), "music_lobby");
    EXPECT_GT(app->Client<NotificationPolling>().notificationCheckInterval.seconds, 0);

    Close();
    // Starts a new game right at a manager. The records must appear without another login, because
    // the session is kept.
    Start(backend->Url(), "warren://admin/RewardManagerScene");
    EXPECT_TRUE(WaitUntil([this] { return Screen() && Shows("25 gold"); }));
    EXPECT_FALSE(Await(app->Client<RemoteUserManager>().Logout()));
    EXPECT_TRUE(WaitUntil([this] { return Screen() && IsAskedToLogIn(); }));
    // After logging out, the records must go as well, not just be covered by the login.
    EXPECT_FALSE(Shows("25 gold"));
}

struct PhoneShape {
    int width;
    int height;
};

class ManagersOnAPhoneTest : public AdminTest, public testing::WithParamInterface<PhoneShape> {
protected:
    ManagersOnAPhoneTest() {
        width = GetParam().width;
        height = GetParam().height;
        // This setting is static and outlives the test. The destructor resets it, or later tests
        // in the same process would run as on a phone, too.
        Device::MobileOverride = true;
    }
    ~ManagersOnAPhoneTest() override { Device::MobileOverride = false; }

    void ExpectRoomForAll(std::string_view where) {
        // Adds a failure for each flaw instead of stopping at the first, so one run shows them
        // all.
        for (const std::string& flaw : Review::FindFlaws(Screen()->GetCanvas()))
            ADD_FAILURE() << where << ": " << flaw;
    }
};

// Opens each manager, and checks its list and the first record in it.
TEST_P(ManagersOnAPhoneTest, EverythingIsReadableAndReachable) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    for (const char* name : {"KingdomManagerScene", "StoreManagerScene", "RewardManagerScene",
                             "BuilderItemManagerScene", "BuilderGroupManagerScene"}) {
        ASSERT_NO_FATAL_FAILURE(Open(name));
        ExpectRoomForAll(name);
        const auto& list = Child<ScrollList>(Screen()->GetCanvas().Root(), "list");
        // Must stop here if the list is empty, because the first cell is dereferenced next.
        ASSERT_GT(list.Count(), 0) << name;
        Click(*list.CellAt(0)->GetComponent<Button>());
        Settle();
        ExpectRoomForAll(std::string(name) + ", a record");
    }
}

// The same phone held sideways and upright.
INSTANTIATE_TEST_SUITE_P(Shapes, ManagersOnAPhoneTest, testing::Values(PhoneShape{844, 390}, PhoneShape{390, 844}));

TEST_F(ManagerScenesTest, FailedPageLeavesThePreviousOne) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    ASSERT_NO_FATAL_FAILURE(Open("StoreManagerScene"));
    Press("Catalogue 1");
    backend.reset();
    Press("Add another...");
    // The catalogue was loaded before the backend went away, so it must stay when the next page
    // can't be loaded.
    EXPECT_TRUE(Shows("Clover"));
    EXPECT_NE(ToastText(), "");
    Press("Publish");
    EXPECT_NE(ToastText(), "Published");
    // This manager has no earlier page to fall back on, so it has to offer another try.
    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    EXPECT_TRUE(Shows("Try again"));
    EXPECT_FALSE(Shows("New")) << "nothing can be added to a page that failed to load";
}

TEST_F(ManagerScenesTest, LevelCanBeMovedToAnotherPack) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    for (const char* row : {"1. Garden", "1. Garden I", "1. Hop to It", "Move"})
        ASSERT_NO_FATAL_FAILURE(Press(row));
    PressKey(SDL_SCANCODE_ESCAPE);
    Settle();
    EXPECT_TRUE(program->GetScene().FindAll<DropdownPanel>().empty())
        << "Escape must close the list without moving the level";
    Press("Move");
    for (const SDL_Scancode key :
         {SDL_SCANCODE_DOWN, SDL_SCANCODE_RETURN, SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, SDL_SCANCODE_RETURN})
        PressKey(key, 5);
    Settle();
    EXPECT_EQ(ToastText(), "Moved");
    EXPECT_FALSE(Shows("1. Hop to It"));
    GoBack();
    Press("3. Garden III");
    // A moved level goes to the end of its new pack, here to place 6.
    EXPECT_TRUE(ScrollDownTo("6. Hop to It"));
}

TEST_F(ManagerScenesTest, AsksBeforeDiscardingUnsavedChanges) {
    constexpr auto Question = "Save what you have changed?";
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    for (const char* row : {"1. Garden", "1. Garden I", "1. Hop to It"})
        ASSERT_NO_FATAL_FAILURE(Press(row));
    PressIn("1. Hop to It", "down");
    EXPECT_EQ(Beside<TextField>("Place")->Text(), "2")
        << "the field must show the new place, or saving it would restore the old order";
    // Moving a row here takes effect at once, so it leaves nothing unsaved. The question below is
    // about the name alone.
    PressIn("2. Hop to It", "up");
    Write("Name", "Skip to It");
    Press("2. Crate Expectations");
    ASSERT_TRUE(Shows(Question));
    Press("Save");
    EXPECT_TRUE(Shows("1. Skip to It"));
    EXPECT_EQ(Beside<TextField>("Name")->Text(), "Crate Expectations")
        << "the level that the administrator chose must open after saving";

    Write("Name", "Great Expectations");
    Press("Move");
    ASSERT_TRUE(Shows(Question));
    // Dropping the new name must not drop the move as well: the list of packs still has to open.
    Press("Don't save");
    Click(*program->GetScene().FindAll<DropdownPanel>().at(0)->dropdown);
    RunTicks(5);
    Press("Garden III");
    EXPECT_EQ(ToastText(), "Moved");

    Write("Name", "Orchard I");
    GoBack();
    ASSERT_TRUE(Shows(Question));
    Press("Save");
    EXPECT_TRUE(Shows("1. Orchard I"));
    Write("Name", "Orchard");
    // Changing to another manager has to ask just like going back does.
    Press("Toolbox");
    ASSERT_TRUE(Shows(Question));
    Press("Don't save");
    ASSERT_TRUE(WaitUntil([this] { return Screen() && Shows("main"); }));
    Settle();

    Press("main"); // opens a group, to change the order of its items
    // Unlike the rows of the kingdom, the order within a group waits to be saved. That is why
    // leaving for the store brings up the question.
    PressIn("Rabbit", "up");
    Press("Add items...");
    Press("Store");
    ASSERT_TRUE(Shows(Question));
    Press("Save");
    ASSERT_TRUE(WaitUntil([this] { return Screen() && Shows("Catalogue 1"); }));
    Settle();
    Press("Catalogue 1");
    Press("New");
    GoBack();
    EXPECT_FALSE(Shows(Question)) << "the question must not appear if nothing was entered";
    Press("Catalogue 1");
    Press("Add another...");
    // The catalogue that was left without a name must not have been kept.
    EXPECT_FALSE(Shows("(no name yet)"));

    Press("Toolbox");
    ASSERT_TRUE(WaitUntil([this] { return Screen() && Shows("main"); }));
    Settle();
    Press("main");
    // Rabbit is first now, so its row has no active button to go up. This shows that the order was
    // saved before the store opened.
    EXPECT_FALSE(FindButton("Rabbit") && Child<Button>(*FindButton("Rabbit"), "up").Owner().IsActive());

    // Leaves a change unsaved, so that closing the window has something to ask about.
    PressIn("Rabbit", "down");
    const auto closeWindow = [] {
        // Only puts the event into SDL's queue. It takes effect when a later frame reads it.
        SDL_Event event = EventOf(SDL_QUIT);
        SDL_PushEvent(&event);
    };
    ModalDisplayer& modals = Screen()->Modals();
    modals.DisplayModal(modals.Create("AdminQuestionModal")); // like the question before something is deleted
    RunTicks(10);
    // The question about the change must come up even though another modal is open.
    closeWindow();
    RunTicks(20);
    EXPECT_TRUE(Shows(Question));
    closeWindow();
    EXPECT_FALSE(program->RunFrame(MainLoop::FixedDelta)) << "closing the window again must end the game";
}

TEST_F(ManagerScenesTest, FailedSaveKeepsThePageOpen) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    for (const char* row : {"1. Garden", "1. Garden I"})
        ASSERT_NO_FATAL_FAILURE(Press(row));
    Write("Name", "Orchard I");
    GoBack();
    ASSERT_TRUE(Shows("Save what you have changed?"));
    // Must be read before the backend is destroyed in the next line.
    const int port = backend->Port();
    backend.reset();
    Press("Save");
    EXPECT_EQ(ToastText(), "No connection. Please check your internet.");
    EXPECT_TRUE(Shows("1. Hop to It"));

    BringBackendBack(port);
    // The first save was meant to go back afterwards. That wish must be forgotten when it fails,
    // so this one just saves.
    Press("Save");
    EXPECT_TRUE(Shows("1. Hop to It")) << "saving again must not leave the page";
    // No question comes up now, because the second save has stored the name.
    GoBack();
    EXPECT_TRUE(Shows("1. Orchard I"));
}

TEST_F(ManagerScenesTest, RetriedSaveIsNoConflict) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    Open("RewardManagerScene");
    Press("New");
    Write("How many", "2");
    const int port = backend->Port();
    backend.reset();
    Press("Save");
    BringBackendBack(port);
    auto& rewards = app->Client<RemoteRewardManager>();
    // The reward exists since "New" was pressed, and it is the last in the list.
    Reward reward = Await(rewards.List()).success->responseObject.back();
    reward.uses = 2; // simulates a save that the backend has stored, but whose response got lost
    ASSERT_TRUE(Await(rewards.UpdateUpdatableProperties(reward)).success);
    // The game has tried to save 2, and 2 is what the backend holds by now. So the difference is
    // its own work, and saving 3 must not ask about somebody else's change.
    Write("How many", "3");
    Press("Save");
    EXPECT_EQ(ToastText(), "Saved");
}

TEST_F(ManagerScenesTest, SecondSaveReportsTheConflict) {
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    // Goes through the question twice: Escape must keep both the page and the text, and saving
    // again must ask again before "Save mine" replaces the other change.
    const auto saveMine = [this](const std::string& opened, const std::string& theirs, const std::string& mine) {
        Press("Save");
        const std::string question =
            "Somebody else has changed " + opened + " since you opened it. Save yours in its place?";
        ASSERT_TRUE(Shows(question));
        EXPECT_TRUE(Shows("New there:\nName: " + theirs)) << "the question must show the other administrator's change";
        PressKey(SDL_SCANCODE_ESCAPE);
        Settle();
        EXPECT_EQ(Beside<TextField>("Name")->Text(), mine) << "the administrator's own change must be kept";
        Press("Save");
        Press("Save mine");
        EXPECT_FALSE(Shows(question));
    };

    ASSERT_NO_FATAL_FAILURE(Open("BuilderItemManagerScene"));
    Press("Rabbit");
    Write("Name", "Hare");
    auto& tools = app->Client<RemoteBuilderItemManager>();
    // A copy, so the other administrator's name reaches the backend but not the item that this
    // game holds.
    BuilderItem rabbit = *LocalBuilderItemManager::GetBuilderItem("rabbit");
    rabbit.displayName = "Bunny";
    ASSERT_TRUE(Await(tools.UpdateBuilderItem(rabbit)).success);
    saveMine("Rabbit", "Bunny", "Hare");
    EXPECT_EQ(Await(tools.GetBuilderItem(rabbit)).success->responseObject.displayName, "Hare");

    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    Press("1. Garden");
    Write("Name", "Park");
    // The id and the name are enough, because only the name is sent. The realm shown as Garden has
    // the id "forest".
    Realm garden;
    garden.id = "forest";
    garden.name = "Grove";
    ASSERT_TRUE(Await(app->Client<RemoteRealmManager>().UpdateProperty(garden, "name")).success);
    saveMine("Garden", "Grove", "Park");
    EXPECT_EQ(Await(app->Client<RemoteRealmManager>().Get("forest")).success->responseObject.name, "Park");

    GoBack();
    Kingdom kingdom;
    // Adds a fourth realm that the open page doesn't know of.
    ASSERT_TRUE(Await(app->Client<RemoteKingdomManager>().CreateItem(kingdom, Realm())).success);
    // The first press is refused and loads the list anew. Only the second, made with the new list
    // in view, moves the realm.
    PressIn("1. Park", "down");
    EXPECT_EQ(ToastText(), "Somebody else has changed this since you opened it.");
    EXPECT_TRUE(Shows("1. Park") && Shows("4. New")) << "the other administrator's change must be shown first";
    PressIn("1. Park", "down");
    EXPECT_TRUE(Shows("2. Park"));
    // Fetched again, because the realm to delete has to be taken from the current list. Index 3 is
    // the row "4. New".
    Kingdom seen = Await(app->Client<RemoteKingdomManager>().Get(KingdomId)).success->responseObject;
    ASSERT_TRUE(Await(app->Client<RemoteKingdomManager>().DeleteItem(seen, seen.realms.at(3))).success);
    // The row is still shown but its realm is gone, so the press must remove the row instead of
    // moving anything.
    PressIn("4. New", "up");
    EXPECT_FALSE(Shows("4. New"));
}

TEST_F(ManagerScenesTest, UprightScreenShowsTheListOrTheRecord) {
    width = 390;
    height = 844;
    ASSERT_NO_FATAL_FAILURE(PlayAsAdmin());
    ASSERT_NO_FATAL_FAILURE(Open("KingdomManagerScene"));
    Press("1. Garden");
    // Upright there is no room for both, and a realm opens with the list of its packs. The button
    // "about" leads to its own fields.
    EXPECT_FALSE(Shows("Save"));
    Click(Child<Button>(Screen()->GetCanvas().Root(), "about"));
    Settle();
    Write("Name", "Orchard");
    Press("Save");
    EXPECT_TRUE(Shows("Orchard")) << ToastText();
    // Saving must lead back from the record to the list.
    EXPECT_FALSE(Shows("Save"));

    ASSERT_TRUE(WaitUntil([this] { return AppTest::ToastText().empty(); })); // the message would cover the managers
    Press("Rewards");
    ASSERT_TRUE(WaitUntil([this] { return Screen() && Shows("25 gold"); }));
    Settle();
    Press("25 gold");
    // A reward has no list inside it, so pressing its row opens the record right away.
    EXPECT_TRUE(Shows("Withdraw"));
    EXPECT_FALSE(Shows("New"));
    Click(Child<Button>(Screen()->GetCanvas().Root(), "close"));
    Settle();
    EXPECT_TRUE(Shows("New"));
}

} // namespace
} // namespace warren
