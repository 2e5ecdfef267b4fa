// A player's levels and login survive a lost connection, a full disk, damaged files and crashes.

#include "AuthorFixture.h"

#include "app/lobbies/KingdomLobbyScene.h"
#include "backend/FileManager.h"
#include "backend/Worker.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/User.h"
#include "builder/operations/PlaceOperation.h"
#include "client/TestClient.h"
#include "engine/Files.h"
#include "engine/FullDisk.h"
#include "level/LocalBuilderItemManager.h"
#include "server/LocalBackend.h"
#include "ui/TextField.h"

namespace warren {
namespace {

// Plays one long story against a local backend: a win that can't be published, edits on a full
// disk, a deleted level and a damaged login, with simulated crashes in between. The backend's data
// has a folder of its own, so the backend can be destroyed and started again while accounts and
// levels remain. The game's data moves to a new folder at each crash, and the next start continues
// from there. The steps build on each other, so their order matters.
struct KeepingTest : AuthorFixture {
    static constexpr auto Email = "ada@example.org";
    static constexpr auto Password = "correct horse"; // the password that TestClient uses

    TemporaryFolder serverFolder;
    std::unique_ptr<LocalBackend> backend;
    // Kept after the first start, because a restarted backend needs the same folder and port.
    LocalBackend::Settings settings;
    std::filesystem::path server; // the server's folder in the game's data
    // Empty until the first Kill, so FileOf and Damage must not be used before it.
    int deaths = 0;

    KeepingTest() {
        DataFolder::Override(folder.Path() / "0");
        settings.data.folder = serverFolder.Path();
        backend = std::make_unique<LocalBackend>(settings);
        // Stored only now, because the first backend starts before its port is known here. A later
        // one is then reachable at the same URL.
        settings.http.port = backend->Port();
    }
    // Ends the game while its backend and folders still exist, because members are destroyed only
    // after this body.
    ~KeepingTest() override { Close(); }

    // Creates the account from a separate client, then logs the game in once and closes it. The
    // next start has only the login stored on the device.
    void SignUp() {
        TestClient browser(backend->Port());
        browser.LogInAsGuest();
        browser.SignUp(Email, serverFolder.Path());
        Start(backend->Url());
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        ASSERT_TRUE(Await(app->Client<RemoteUserManager>().Login(Email, Password, nullptr)).success);
        Close();
    }

    // Simulates a crash: the next start uses a copy of the data from before the normal exit.
    void Kill() {
        // Comes before the copy, so that the copy doesn't miss writes that are still pending.
        Worker::Instance().Await();
        server = ServerContext::Instance().folder;
        // The first run uses folder 0, the first crash continues in 1, the second in 2. Whatever
        // Close still writes goes to the old folder, because the override follows only afterwards.
        const std::filesystem::path left = folder.Path() / std::to_string(++deaths);
        std::filesystem::copy(DataFolder::Path(), left, std::filesystem::copy_options::recursive);
        Close();
        DataFolder::Override(left);
    }
    // Overwrites the previous version too, so that the game can't fall back on it. ASSERT_FALSE
    // fits here because Files::Write reports a failure, not a success.
    void Damage(const std::string& name) {
        for (const std::filesystem::path& file : {FileOf(name), FileManager::PreviousFile(FileOf(name))})
            ASSERT_FALSE(Files::Write(file, "damaged"));
    }
    std::filesystem::path FileOf(const std::string& name) const { return DataFolder::Path() / server / name; }

    // The extra ticks let the modal settle before the test clicks it. They don't change the
    // result, which is that of the wait.
    bool IsAskedWith(std::string_view question) {
        const bool isAsked = WaitUntil([&] { return Question() == question; });
        RunTicks(20);
        return isAsked;
    }
    // Dereferences the displayed modal, so call it only after IsAskedWith has succeeded.
    Modal& Asked() { return *program->GetScene().Find<PulloutMenuScene>()->Modals().DisplayedModal(); }
};

TEST_F(KeepingTest, LevelsAndLoginSurviveFailures) {
    ASSERT_NO_FATAL_FAILURE(SignUp());
    ASSERT_NO_FATAL_FAILURE(BuildLevel(3, backend->Url()));
    const std::string ada = User::Current().id;
    const std::string level = Open<ValidationScene>()->LevelId();

    // The player wins the level, but can't publish it, because the backend is down.
    WinWithAllGold();
    ASSERT_TRUE(IsAskedWith("TagLevelModal")) << ToastText();
    // Goes away only after the tag question has appeared, so that publishing is the step that
    // fails.
    backend.reset();
    Click(*Child<ToggleGroup>(Asked(), "tags").Toggles()[1]);
    Click(Asked().ActionButton());
    ASSERT_TRUE(WaitUntil([this] { return ToastText().starts_with("No connection"); })) << ToastText();
    Kill();
    ASSERT_FALSE(Files::Write(DataFolder::Path() / "user_key", ""));

    backend = std::make_unique<LocalBackend>(settings);
    Start(backend->Url());
    ASSERT_TRUE(IsAskedWith("UnsavedEditsModal")) << Message() << ToastText();
    EXPECT_EQ(User::Current().id, ada) << "one damaged file must not log the player out";
    Click(Asked().ActionButton());
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    RunTicks(20);
    // P leads straight to the tag question, without winning the level again.
    PressKey(SDL_SCANCODE_P);
    ASSERT_TRUE(IsAskedWith("TagLevelModal")) << "the earlier win must still count";
    Click(*Child<ToggleGroup>(Asked(), "tags").Toggles()[1]);
    Click(Asked().ActionButton());
    ASSERT_TRUE(IsAskedWith("LevelPublishedModal")) << ToastText();
    PressKey(SDL_SCANCODE_ESCAPE);
    ASSERT_TRUE(WaitUntil([this] { return Question().empty(); }));
    RunTicks(40);

    // The player edits the level while the disk is full.
    PressKey(SDL_SCANCODE_B);
    ASSERT_TRUE(WaitUntil([this] { return Open<ZBPBuilderScene>(); }));
    RunTicks(20);
    while (!Question().empty()) // closes the warning that the level is published
        PressKey(SDL_SCANCODE_ESCAPE, 20);
    const std::filesystem::path edits = *User::FileOf("edits/" + level);
    {
        // The disk is full only within this block. The warning stays open beyond it, so the check
        // after the block shows that the edits get stored without an action of the player.
        const FullDisk full(0);
        // The player adds a lever without a link, so the level can't be saved.
        const TileObjectPtr lever = LocalBuilderItemManager::GetTileObject("lever_wood");
        lever->startCoordinate = {0, 0};
        Builder().Manager().Do(std::make_unique<PlaceOperation>(*lever));
        RunTicks(20);
        program->Close();
        ASSERT_TRUE(IsAskedWith("LeaveUnkeptModal")) << "the game must warn that the edits could not be stored";
        EXPECT_FALSE(std::filesystem::exists(edits));
    }
    ASSERT_TRUE(WaitUntil([&] { return std::filesystem::exists(edits); }))
        << "the edits must be stored once the disk has space";
    Click(Asked().ActionButton());
    ASSERT_TRUE(IsAskedWith("LeaveWithEditsModal"));

    // The player deletes the level on another device. On this one, the login is damaged, except for the e-mail address.
    TestClient elsewhere(backend->Port(), "an0ther0device0that0she0plays0on");
    elsewhere.LogIn(Email, Password);
    ASSERT_EQ(elsewhere.Send("DELETE", "/levels/" + level).status, 200);
    Kill();
    // Unlike the single file damaged earlier, both versions of these files are lost, so the login
    // can't be restored from them.
    for (const char* name : {"user", "device"})
        ASSERT_NO_FATAL_FAILURE(Damage(name));

    Start(backend->Url());
    ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    const PulloutMenu& menu = PlayScene()->Menu();
    ASSERT_TRUE(WaitUntil([&] { return menu.CurrentPageData() == ZBPageData::LoginPageData(); }))
        << "the game must ask the player to log in again";
    EXPECT_TRUE(ToastText().starts_with("Your login on this device was damaged")) << ToastText();
    EXPECT_NE(User::Current().id, ada);
    EXPECT_TRUE(std::filesystem::exists(FileOf("user.damaged")));
    RunTicks(20);
    const Component& page = *menu.Page().PageContent();
    EXPECT_EQ(Child<TextField>(page, "email").Text(), Email);
    Child<TextField>(page, "password").SetText(Password);
    Child<Button>(page, "submit").Click();
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << ToastText();
    EXPECT_EQ(User::Current().id, ada);
    (void)app->Navigator().PlayKingdomLobby();
    ASSERT_TRUE(WaitUntil([this] { return Open<KingdomLobbyScene>(); })) << ToastText();
    const ScrollList* levels = OpenOwnLevels();
    ASSERT_TRUE(levels) << "the list must show the level that only this device has";
    Click(Child<Button>(*levels->CellAt(0), "EditButton"));
    ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << ToastText();
    // The lever comes from the edits that were stored once the disk had space and then copied by
    // Kill.
    EXPECT_EQ(Builder().Manager().EntityCount("lever_wood"), 1);
    EXPECT_EQ(Builder().Manager().EntityCount("gold"), 3);
    (void)app->Navigator().PlayKingdomLobby();
    // The lever still has no link, so leaving leads to this question again.
    ASSERT_TRUE(IsAskedWith("LeaveWithEditsModal"));
    Click(Child<Button>(Asked(), "discard"));
    ASSERT_TRUE(WaitUntil([this] { return Open<KingdomLobbyScene>(); }));
    RunTicks(20);
    EXPECT_TRUE(OpenOwnLevels()) << "discarding edits must not delete a level that only this device has";
}

} // namespace
} // namespace warren
