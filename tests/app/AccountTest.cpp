// Uses the account pages by window events, with a backend that several devices share.

#include "AppFixture.h"
#include "client/EmailReader.h"

#include "backend/Credential.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/User.h"
#include "level/LocalBuilderItemManager.h"
#include "server/Database.h"
#include "server/LocalBackend.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"
#include "ui/TextField.h"
#include "ui/Toggle.h"
#include "ui/pullout/PulloutPage.h"

#include <SDL2/SDL.h>

namespace warren {
namespace {

// The backend and both folders belong to the fixture, so they outlast Close(). A test restarts the
// game with Close() and Play(), and changes devices by overriding the data folder between the two.
// The backend is declared after the folders, so it is destroyed before them.
struct AccountPagesTest : AppTest {
    TemporaryFolder serverFolder;
    TemporaryFolder secondDevice;
    std::unique_ptr<LocalBackend> backend;

    AccountPagesTest() {
        EXPECT_FALSE(LocalBuilderItemManager::LoadShipped());
        LocalBackend::Settings settings;
        settings.data.folder = serverFolder.Path();
        backend = std::make_unique<LocalBackend>(std::move(settings));
    }
    // The base destructor closes the game too, but only after the members of this class are gone.
    // Closing it here ends the game while its backend still exists.
    ~AccountPagesTest() override { Close(); }

    void Play() {
        Start(backend->Url());
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }
    PulloutMenu& Open(const PulloutPageData* page) {
        PlayScene()->DisplayPulloutMenu(page);
        RunTicks(20);
        return PlayScene()->Menu();
    }
    // Looks for the scene anew and is false if there is none, so it can be polled while scenes
    // change.
    bool IsShown(const PulloutPageData* page) {
        const auto* scene = program->GetScene().Find<PulloutMenuScene>();
        return scene && scene->Menu().CurrentPageData() == page;
    }

    void Return() {
        PressKey(SDL_SCANCODE_RETURN, 3);
        RunTicks(1);
    }
    // Types into the selected field, then presses Return, which selects the next one.
    void Write(const std::string& text) {
        constexpr size_t MostBytes = 30; // SDL's text events hold only 31 bytes and a terminator
        // A name of 25 Cyrillic letters has 50 bytes and goes out as 30 and 20. Longer texts need
        // a character boundary at each multiple of 30 bytes. An empty text sends no event, only
        // Return.
        for (size_t at = 0; at < text.size(); at += MostBytes) {
            SDL_Event event = EventOf(SDL_TEXTINPUT);
            text.copy(event.text.text, MostBytes, at);
            SDL_PushEvent(&event);
            RunTicks(2);
        }
        Return();
    }
    void SignUp() {
        // The toggle comes first, because Return in the last field already submits the form.
        Child<Toggle>(*Open(ZBPageData::CreateAccountPageData()).Page().PageContent(), "agree").Click();
        for (const char* text : {"ada@example.org", "Ada", "30", "correct horse", "correct horse"})
            Write(text);
        EXPECT_TRUE(WaitUntil([this] { return IsShown(ZBPageData::ConfirmEmailPageData()); })) << PageToast();
    }
    // This is the toast inside the menu page. ToastText() reads the one in the main panel of the
    // scene.
    std::string PageToast() { return PlayScene()->Menu().Page().Toast().Text().Shown(); }
    // Waits until the game has restarted and shows this message.
    bool IsToldAgain(const std::string& message) {
        // CanPlay() can still be true from before the restart, so the message must match in the
        // same frame.
        return WaitUntil([&] { return CanPlay() && ToastText() == message; });
    }
    // Returns the id of the account that was left. It is read first, because logging out ends with
    // another user logged in, and the changed id is what shows that this has happened.
    std::string LogOut() {
        const std::string id = User::Current().id;
        EXPECT_FALSE(Await(app->Client<RemoteUserManager>().Logout()));
        EXPECT_TRUE(WaitUntil([&] { return CanPlay() && User::IsLoggedIn() && User::Current().id != id; }));
        return id;
    }
};

TEST_F(AccountPagesTest, SubmitButtonIsVisibleOnLowScreens) {
    Play();
    for (const PulloutPageData* data : {ZBPageData::CreateAccountPageData(), ZBPageData::LoginPageData(),
                                        ZBPageData::ForgotPasswordPageData(), ZBPageData::ChangePasswordPageData(),
                                        ZBPageData::ChangeEmailPageData(), ZBPageData::DeleteAccountPageData()}) {
        const Component& page = *Open(data).Page().PageContent();
        const Rect button = Child<Element>(page, "submit").RectOnCanvas();
        const Rect seen = Child<Element>(page, "scroll").RectOnCanvas();
        // The y axis points up, so this checks the lower edge of the button and then its upper
        // edge against the visible part of the page.
        EXPECT_TRUE(button.y >= seen.y && button.YMax() <= seen.YMax()) << data->name;
    }
}

// The guest keeps the same id through sign-up, login on the second device and restarts. Comparing
// with that id shows each time whose account the game uses.
TEST_F(AccountPagesTest, GuestCanSignUpAndContinueOnAnotherDevice) {
    Play();
    const std::string guest = User::Current().id;
    PulloutMenu& menu = Open(ZBPageData::CreateAccountPageData());
    Child<Toggle>(*menu.Page().PageContent(), "agree").Click();
    // The name has 25 characters, and twice as many bytes.
    for (const char* text : {" ada@example.org ", "Александрапутешественница", "ten", "correct horse", "correct horse"})
        Write(text);
    EXPECT_EQ(PageToast(), "Please enter your age as a number");
    // Only the age is typed again. This works because the refused form keeps its other entries and
    // selects the field with the mistake.
    Write("30");
    ASSERT_TRUE(WaitUntil([this] { return IsShown(ZBPageData::ConfirmEmailPageData()); })) << PageToast();
    // The letter is found by the id of the guest, and an empty result would mean that the link led
    // to no page.
    ASSERT_NE(FollowEmailLink(serverFolder.Path(), "confirm-" + guest), "");
    LogOut();
    Close();

    // Close() keeps the overridden folder, so the new one must be set after it and before the game
    // starts. The second folder holds no login yet, and the game begins with another guest.
    DataFolder::Override(secondDevice.Path());
    Play();
    EXPECT_NE(User::Current().id, guest);
    Child<Toggle>(*Open(ZBPageData::CreateAccountPageData()).Page().PageContent(), "agree").Click();
    for (const char* text : {"ada@example.org", "<Eve>", "30", "correct horse", "correct horse"})
        Write(text);
    // Finds the field anew at each call, after a few ticks in which the page can move the
    // selection.
    const auto isBackIn = [this](const char* field) {
        RunTicks(5);
        return Child<TextField>(*PlayScene()->Menu().Page().PageContent(), field).IsSelected();
    };
    ASSERT_TRUE(WaitUntil([this] { return !PageToast().empty(); }));
    EXPECT_TRUE(isBackIn("username")) << PageToast();
    Child<TextField>(*PlayScene()->Menu().Page().PageContent(), "username").SetText("Eve");
    Return();
    // The first sign-up typed this address with a space on either side. It is recognized here
    // without them, so they must have been dropped.
    EXPECT_TRUE(WaitUntil([this] { return PageToast().starts_with("There is already an account"); }));
    EXPECT_TRUE(isBackIn("email"));
    Open(ZBPageData::LoginPageData());
    Write("ada@example.org");
    Write("wrong horse");
    ASSERT_TRUE(WaitUntil([this] { return PageToast() == "The e-mail address or the password is wrong."; }));
    // Gives the page time to select the password field again, since the next text goes wherever
    // the selection is.
    RunTicks(5);
    Write("correct horse");
    ASSERT_TRUE(WaitUntil([&] { return User::Current().id == guest && CanPlay(); })) << PageToast();
    // The link was opened while the first device was in use, so the confirmation must come from
    // the backend.
    EXPECT_TRUE(User::IsConfirmedUser());

    Close();
    Play();
    EXPECT_EQ(User::Current().id, guest) << "the game remembers the login";

    Database data(serverFolder.Path() / "backend.sqlite");
    // The game still holds its session and learns only from its next request that the backend no
    // longer knows it.
    data.Run("DELETE FROM sessions");
    PlayScene()->DisplayPulloutMenu(ZBPageData::PlayPageData());
    EXPECT_TRUE(IsToldAgain("Your session had ended. The game logged you in again."));
    EXPECT_EQ(User::Current().id, guest);

    // The next check expects the same words. Without this wait, it could pass on the toast that is
    // still showing.
    ASSERT_TRUE(WaitUntil([this] { return ToastText().empty(); }));
    data.Run("DELETE FROM sessions");
    (void)app->Navigator().PlayKingdomLobby();
    EXPECT_TRUE(IsToldAgain("Your session had ended. The game logged you in again."));

    data.Run("DELETE FROM sessions");
    // Now the remembered password fails as well, so the game can't renew the session and must go
    // on as another user.
    data.Run("UPDATE users SET password = 'another'");
    PlayScene()->DisplayPulloutMenu(ZBPageData::PlayPageData());
    EXPECT_TRUE(IsToldAgain("The e-mail address or the password is wrong."));
    EXPECT_NE(User::Current().id, guest);
}

// On a shared computer, players must be able to log out even before they confirm their e-mail address.
TEST_F(AccountPagesTest, CanLogOutRightAfterSigningUp) {
    Play();
    const std::string guest = User::Current().id;
    SignUp();
    RunTicks(20);
    // From here on only keys are used: Q, down and Return must be enough to get from the
    // confirmation page to logging out.
    PressKey(SDL_SCANCODE_Q, 3);
    RunTicks(20);
    PressKey(SDL_SCANCODE_DOWN, 3);
    Return();
    ASSERT_TRUE(WaitUntil([&] { return CanPlay() && User::IsLoggedIn() && User::Current().id != guest; }));
    EXPECT_EQ(Credential::CachedCredential()->password, "")
        << "the next player on this computer must not be logged in with this account";
    // A restart reads the stored login again, which shows that the account was forgotten on disk
    // too.
    Close();
    Play();
    EXPECT_NE(User::Current().id, guest);
}

TEST_F(AccountPagesTest, CanLogInWithResetPasswordRightAfterSigningUp) {
    Play();
    const std::string guest = User::Current().id;
    SignUp();
    // Fetches the page for each click, because the click before may have opened another one.
    const auto click = [this](const char* button) {
        Child<Button>(*PlayScene()->Menu().Page().PageContent(), button).Click();
        RunTicks(20);
    };
    click("login");
    Child<GraphicButton>(*PlayScene()->Menu().Page().PageContent(), "forgot_password").onClick.Raise();
    RunTicks(20);
    // No address is typed on this page, so it must have been taken over from the sign-up.
    click("submit");
    ASSERT_TRUE(WaitUntil([this] { return PageToast() == "If this address has an account, its letter is on its way"; }))
        << PageToast();
    const std::string page = FollowEmailLink(serverFolder.Path(), "password-" + guest);
    // The page shows the new password in bold. Adding 3 skips the opening tag itself.
    const size_t begin = page.find("<b>") + 3;
    click("submit");

    // The new password has ended the session, and a request in the background notices that.
    EXPECT_TRUE(Await(app->Client<RemoteUserManager>().GetProperty("language", nullptr)).failure);
    RunTicks(50);
    ASSERT_TRUE(IsShown(ZBPageData::LoginPageData()));
    const Component& form = *PlayScene()->Menu().Page().PageContent();
    EXPECT_EQ(Child<TextField>(form, "email").Text(), "ada@example.org");
    Child<TextField>(form, "password").SetText(page.substr(begin, page.find("</b>") - begin));
    click("submit");
    // Each check sends a new request and runs frames until it is answered. The first one without a
    // failure shows that the new session works.
    EXPECT_TRUE(WaitUntil([this] {
        return !Await(app->Client<RemoteUserManager>().GetProperty("language", nullptr)).failure;
    })) << PageToast();
    EXPECT_EQ(User::Current().id, guest);
}

} // namespace
} // namespace warren
