#include "AccountFixture.h"

#include "backend/accounts/UserRecordManagers.h"
#include "core/Logger.h"
#include "engine/FullDisk.h"
#include "server/Database.h"
#include "server/HttpServer.h"
#include "server/Sessions.h"

#include <filesystem>
#include <fstream>

namespace warren {
namespace {

struct AccountClientTest : AccountTest {
    // Like the game, logs out when the backend no longer knows the session.
    Subscription logoutWhenEnded = RemoteObjectManagerAsync::OnRequestFailure().Add([this](const auto& failure) {
        if (failure.statusCode == 401 && User::IsConfirmedUser())
            logouts.push_back(users->Logout());
    });
    std::vector<Task<RemoteUserManager::Failure>> logouts;

    int logoutsHeard = 0;
    Subscription countLogouts = RemoteUserManager::OnLogout().Add([this](const User&) { ++logoutsHeard; });

    ~AccountClientTest() override { RemoteUserManager::OnWillLogout() = {}; }

    // The new password on the page behind the link in the player's e-mail.
    std::string NewPassword(const std::string& id) const {
        return PasswordOn(FollowEmailLink(folder.Path(), "password-" + id));
    }
};

TEST_F(AccountClientTest, AGuestCanSignUpAndLogInAgain) {
    const std::string guest = Get(users->AutoLogin()).user.id;
    EXPECT_TRUE(User::IsGuestUser());
    EXPECT_EQ(UserData::Current().inventory.hint, 3);
    StartProgram();
    EXPECT_EQ(Get(users->AutoLogin()).user.id, guest) << "the device's file must identify the guest";

    EXPECT_EQ(SignUp("ada@example.org").id, guest);
    StartProgram();
    Get(users->AutoLogin());
    EXPECT_EQ(User::Current().id, guest);
    EXPECT_TRUE(User::IsConfirmedUser());
    EXPECT_TRUE(User::Current().isAdmin);

    EXPECT_FALSE(Await(users->Logout()));
    EXPECT_FALSE(User::IsLoggedIn());
    EXPECT_EQ(logoutsHeard, 1);
    StartProgram();
    EXPECT_EQ(Credential::CachedCredential()->email, "ada@example.org")
        << "the login page must offer the last e-mail address";
    EXPECT_NE(Get(users->AutoLogin()).user.id, guest);
    EXPECT_EQ(Credential::CachedCredential()->email, "ada@example.org")
        << "playing as a guest must not delete the stored e-mail address";

    EXPECT_EQ(Get(users->Login("Ada@example.org", "correct horse", nullptr)).user.id, guest);
    ChangePasswordRequest change{"correct horse", "battery staple"};
    Get(users->ChangePassword(change, nullptr));
    Get(users->ChangeEmail({"countess@example.org", "battery staple"}, nullptr));
    for (const char* email : {"ada@example.org", "countess@example.org"}) {
        StartProgram();
        EXPECT_EQ(Get(users->AutoLogin()).user.id, guest);
        EXPECT_EQ(User::Current().email, email);
        FollowEmailLink(folder.Path(), "email-" + guest, "battery staple");
    }

    EXPECT_TRUE(Await(users->DeleteAccount({"wrong horse"})));
    EXPECT_TRUE(User::IsLoggedIn());
    EXPECT_FALSE(Await(users->DeleteAccount({"battery staple"})));
    EXPECT_FALSE(User::IsLoggedIn());
    EXPECT_TRUE(std::filesystem::is_empty(Outbox::FolderIn(folder.Path())))
        << "e-mails with the player's data must be deleted";
}

TEST_F(AccountClientTest, AnUnconfirmedAddressGivesNoAdministratorRights) {
    const std::string id = SignUp("eve@example.org").id;
    Get(users->Login("eve@example.org", "correct horse", nullptr));
    User::Current().usernameDisplay = "Ada: eve.example/win";
    Get(users->UpdateUser(User::Current(), {"usernameDisplay"}, nullptr));
    Get(users->ChangeEmail({Admin, "correct horse"}, nullptr));
    EXPECT_TRUE(Await(users->Login(Admin, "correct horse", nullptr)).failure);
    EXPECT_FALSE(Get(users->Login("eve@example.org", "correct horse", nullptr)).user.isAdmin);

    // The e-mail describes the account, so that the owner of the address can tell whose it is. The player's name must
    // not form a link.
    std::ifstream file(Outbox::FolderIn(folder.Path()) / ("email-" + id + ".html"));
    const std::string letter(std::istreambuf_iterator<char>(file), {});
    EXPECT_NE(letter.find(std::string(Admin) + " \u00b7 Levels won: 0 \u00b7 Ada  eve example win"), letter.npos)
        << letter;
}

TEST_F(AccountClientTest, AnEmailReplacesAForgottenPassword) {
    const std::string id = SignUp("ada@example.org").id;
    Get(users->ResetPassword("ada@example.org", nullptr));
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    Get(users->ChangePassword({"correct horse", "battery staple"}, nullptr));
    EXPECT_EQ(NewPassword(id), "") << "a changed password must end earlier links";
    Get(users->ResetPassword("nobody@example.org", nullptr));
    Get(users->ResetPassword("Ada@example.org", nullptr));
    EXPECT_EQ(Get(users->Login("ada@example.org", NewPassword(id), nullptr)).user.id, id);
    EXPECT_TRUE(Await(users->Login("ada@example.org", "battery staple", nullptr)).failure);
    EXPECT_EQ(FollowEmailLink(folder.Path(), "password-" + id).find("<b>"), std::string::npos)
        << "the link must work only once";
}

TEST_F(AccountClientTest, ThirtyDevicesCanShareAnAccount) {
    const std::string id = SignUp("teacher@example.org").id;
    Get(users->Login("teacher@example.org", "correct horse", nullptr));
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&] {
        data.Run("UPDATE sessions SET usedAt = usedAt - 600");
        for (int child = 2; child <= 30; ++child)
            Sessions::Begin(data, id, "the device of child " + std::to_string(child));
    });
    EXPECT_EQ(Get(users->GetProperty("id", nullptr)).id, id) << "the first device must stay logged in";
}

TEST_F(AccountClientTest, AFailedLoginKeepsTheCurrentSession) {
    SignUp("ada@example.org");
    Await(users->Logout());
    const std::string guest = Get(users->AutoLogin()).user.id;
    const std::string session = ServerContext::Instance().cookie;

    bool isBackWhenTold = false;
    const auto login =
        Await(users->Login("ada@example.org", "correct house", nullptr, [&](const auto*, const auto* failure) {
            isBackWhenTold = failure && ServerContext::Instance().cookie == session;
        }));
    ASSERT_TRUE(login.failure);
    EXPECT_EQ(login.failure->statusCode, 400);
    EXPECT_TRUE(isBackWhenTold);
    EXPECT_EQ(Get(users->GetProperty("id", nullptr)).id, guest);

    // The page that has sent the request is closed before the response comes.
    Component& page = scene.Create("page").AddComponent<RemoteUserManager>();
    const auto unheard = users->Login("ada@example.org", "correct horse", &page);
    page.SetEnabled(false);
    Await(unheard);
    EXPECT_EQ(User::Current().id, guest);
    EXPECT_EQ(Get(users->GetProperty("id", nullptr)).id, guest);
}

TEST_F(AccountClientTest, TooManyWrongPasswordsDontDeleteTheStoredLogin) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    int status = 400;
    for (int tries = 0; status == 400 && tries < 20; ++tries)
        status = Await(users->Login("ada@example.org", "correct house", nullptr)).failure->statusCode;
    EXPECT_EQ(status, 429);
    StartProgram();
    const auto login = Await(users->AutoLogin());
    ASSERT_TRUE(login.failure) << "after too many attempts, even the correct password is refused";
    EXPECT_FALSE(login.failure->IsRefusal()) << "the game must retry the login instead of starting as a guest";
    EXPECT_EQ(login.failure->error->message, "That was too often. Wait a minute and try again.");
    EXPECT_EQ(Credential::CachedCredential()->password, "correct horse");
}

TEST_F(AccountClientTest, ALoginWithoutConnectionIsRetried) {
    SignUp("ada@example.org");
    StartProgram();
    ServerContext::Instance().url = "http://127.0.0.1:1";
    EXPECT_EQ(Await(users->AutoLogin()).failure->failureReason, Networking::FailureReason::NoInternet);
    ServerContext::Instance().url = backend->Url();
    Get(users->AutoLogin());
    EXPECT_TRUE(User::IsConfirmedUser());

    ServerContext::Instance().url = "http://127.0.0.1:1";
    EXPECT_TRUE(Await(users->Logout()));
    EXPECT_TRUE(User::IsConfirmedUser());
    EXPECT_EQ(logoutsHeard, 0);
}

// A proxy or another program between the game and the server refuses the logout.
TEST_F(AccountClientTest, AFailedLogoutKeepsAnUnconfirmedAccountLoggedIn) {
    const std::string guest = BeginAccount("ada@example.org").id;
    for (const int status : {401, 403, 502}) {
        const HttpServer between({}, [status](const IncomingRequest&) {
            OutgoingResponse refusal;
            refusal.status = status;
            return refusal;
        });
        ServerContext::Instance().url = "http://127.0.0.1:" + std::to_string(between.Port());
        EXPECT_TRUE(Await(users->Logout()));
        EXPECT_EQ(User::Current().id, guest);
        EXPECT_EQ(Credential::CachedCredential()->password, "correct horse");
    }
    ServerContext::Instance().url = backend->Url();
    EXPECT_FALSE(Await(users->Logout()));
    EXPECT_EQ(Credential::CachedCredential()->password, "");
    EXPECT_NE(Get(users->LoginAsGuest(nullptr)).user.id, guest);
    EXPECT_EQ(Get(users->Login("ada@example.org", "correct horse", nullptr)).user.id, guest);
}

TEST_F(AccountClientTest, APasswordChangedElsewhereCanBeEnteredAgain) {
    const std::string ada = SignUp("ada@example.org").id;
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    raw.cookie = ServerContext::Instance().cookie;
    raw.Send("PUT", "/users/changePassword", R"({"password":"correct horse","newPassword":"battery staple"})");
    StartProgram();
    int responses = 0;
    EXPECT_TRUE(
        Await(users->AutoLogin([&](const auto* success, const auto*) { responses += success ? 100 : 1; })).failure);
    EXPECT_EQ(responses, 1);
    Get(users->LoginAsGuest(nullptr));
    EXPECT_TRUE(User::IsGuestUser());
    StartProgram();
    EXPECT_EQ(Credential::CachedCredential()->password, "correct horse")
        << "only another login may replace the stored password";
    EXPECT_EQ(Get(users->Login("ada@example.org", "battery staple", nullptr)).user.id, ada);
}

// In January 2027, games stored a new e-mail address beside the old one until the player first logged in with the new
// one.
TEST_F(AccountClientTest, ALoginThatWasStoredBeforeTheAddressChangedStillWorks) {
    const std::string id = SignUp("countess@example.org").id;
    Credential::CachedCredential()->email = "ada@example.org";
    Credential::CachedCredential()->newEmail = "countess@example.org";
    Credential::SaveAgain();
    StartProgram();
    EXPECT_EQ(Get(users->AutoLogin()).user.id, id);
    EXPECT_EQ(Credential::CachedCredential()->email, "countess@example.org");
}

TEST_F(AccountClientTest, AFullDiskIsReportedWhenSavingTheLogin) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    EXPECT_TRUE(Credential::IsKept());
    {
        const FullDisk full(0);
        Credential::SaveNewPassword("battery staple");
        EXPECT_FALSE(Credential::IsKept());
    }
    Credential::SaveAgain();
    EXPECT_TRUE(Credential::IsKept());
}

Task<bool> SendSession(RemoteUserAppSessionManager& sessions) {
    const RequestResult<bool> result = co_await sessions.UpdateUserAppSession(*UserAppSession::Current());
    co_return result.success.has_value();
}

// Five requests are refused at the same time, and so are the requests of the logout.
TEST_F(AccountClientTest, AnEndedSessionCausesOneLogout) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    auto& sessions = server.AddComponent<RemoteUserAppSessionManager>();
    RemoteUserManager::OnWillLogout() = [&sessions](const User&) { return SendSession(sessions); };

    ServerContext::Instance().cookie = "session=forgotten";
    std::vector<Task<RequestResult<User>>> requests;
    for (int i = 0; i < 5; ++i)
        requests.push_back(users->GetProperty("id", nullptr));
    for (const auto& request : requests)
        EXPECT_EQ(Await(request).failure->statusCode, 401);
    for (size_t i = 0; i < logouts.size(); ++i)
        EXPECT_FALSE(Await(logouts[i]));
    EXPECT_EQ(logoutsHeard, 1);
    EXPECT_FALSE(User::IsLoggedIn());
}

TEST_F(AccountClientTest, SettingsAndSessionsReachTheBackend) {
    auto& data = server.AddComponent<RemoteUserDataManager>();
    auto& appData = server.AddComponent<RemoteUserAppDataManager>();
    auto& devices = server.AddComponent<RemoteUserDeviceManager>();
    auto& sessions = server.AddComponent<RemoteUserAppSessionManager>();
    Get(users->LoginAsGuest(nullptr));
    UserData::Current().screenShakeEnabled = true;
    Get(data.UpdateUserData({"screenShakeEnabled"}, nullptr));
    OrderedMap<JsonText> values;
    values["spectateEnabled"].text = "false";
    Get(appData.UpdateUserAppData(values, nullptr));
    UserDevice::Current().fcmToken = "token of the messages";
    Get(devices.UpdateUserDevice({"fcmToken"}, nullptr));
    User changed = User::Current();
    changed.usernameDisplay = "Lovelace";
    Get(users->UpdateUser(changed, {"usernameDisplay"}, nullptr));

    UserAppSession& session = *UserAppSession::Current();
    UserAppSession::AddErrorEvent("SEND_REQUEST", {{"message", "\"no\""}});
    UserAppSession::AddErrorEvent("SEND_REQUEST");
    UserAppSession::AddViewEvent("menu");
    UserAppSession::AddErrorEvent("SEND_REQUEST");
    ASSERT_EQ(session.events.size(), 3u);
    EXPECT_EQ(session.events[0].data.text, R"({"message":"\"no\""})");
    Get(sessions.UpdateUserAppSession(session));
    EXPECT_TRUE(session.events.empty());

    Get(users->LoginAsGuest(nullptr));
    EXPECT_TRUE(UserData::Current().screenShakeEnabled);
    EXPECT_FALSE(ZBPUserAppData::Current().spectateEnabled);
    EXPECT_EQ(Get(data.GetProfile(User::Current().id, nullptr)).user.usernameDisplay, "Lovelace");
}

TEST_F(AccountClientTest, SecretsAreNeitherLoggedNorReadableByOthers) {
    SignUp("ada@example.org");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    std::string lines;
    for (const LogEntry& entry : Logger::GetPopulatedLogEntries())
        lines += entry.message + '\n';
    const std::string session = ServerContext::Instance().cookie.substr(8, 32);
    for (const std::string& secret : {UserDevice::Current().token, session, std::string("correct horse")})
        EXPECT_EQ(lines.find(secret), std::string::npos) << secret;

    using std::filesystem::perms;
    for (const char* name : {"user", "user_key", "device"}) {
        const auto file = DataFolder::Path() / name;
        EXPECT_EQ(std::filesystem::status(file).permissions() & (perms::group_all | perms::others_all), perms::none);
    }

    // If the file is damaged, its previous version is used.
    UserDevice::Save();
    const std::string token = UserDevice::Current().token;
    std::ofstream(DataFolder::Path() / "device") << "damaged";
    StartProgram();
    EXPECT_EQ(UserDevice::Current().token, token);
}

} // namespace
} // namespace warren
