// A player has a backend at home, and visits other servers.

#include "AppFixture.h"
#include "client/EmailReader.h"
#include "client/TestClient.h"

#include "backend/Config.h"
#include "backend/Gzip.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "backend/records/User.h"
#include "backend/records/UserData.h"
#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "server/Backend.h"
#include "server/Database.h"
#include "server/HttpServer.h"
#include "server/LocalBackend.h"
#include "shell/OwnBackend.h"
#include "shell/links/DeepLinks.h"
#include "shell/links/DesktopEntry.h"
#include "shell/menu/ZBPageData.h"
#include "shell/session/SettingsSender.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/TextField.h"
#include "ui/pullout/PulloutPage.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <utility>

namespace warren {
namespace {

// Another player's server, which records everything that it gets.
class CuriousServer {
public:
    explicit CuriousServer(const std::filesystem::path& folder) : _data(In(folder)) {}

    std::string Address() const { return "127.0.0.1:" + std::to_string(_http.Port()); }
    // Returns a copy made under the lock, because the server may append to the text while a test
    // searches it.
    std::string Received() {
        const std::lock_guard lock(_mutex);
        return _received;
    }

private:
    static Backend::Settings In(const std::filesystem::path& folder) {
        Backend::Settings settings;
        settings.folder = folder;
        return settings;
    }

    // Records the request and then lets a real backend answer it, so the game can't tell this
    // server from an ordinary one.
    OutgoingResponse Answer(IncomingRequest request) {
        const std::string body = request.readBody();
        // The body has been read already, so the backend gets a function that returns the stored
        // copy. It refers to a local variable, which lives until the backend has answered.
        request.readBody = [&body] { return std::string(body); };
        // Compressed bodies are recorded as plain text, as a search for a password would miss it
        // in gzip data. The limit is 16 MiB; a body that can't be decompressed is recorded as it
        // came.
        const Result<std::string> text = Gzip::Decompress(body, 16 << 20);
        {
            const std::lock_guard lock(_mutex);
            for (const std::string& each : {request.path, request.cookie, request.deviceToken, request.id,
                                            request.knownETag, text ? *text : body})
                _received += each + "\n";
        }
        return _data.Answer(request);
    }

    std::mutex _mutex;
    std::string _received;
    Backend _data;
    // Declared last, so that it starts after and stops before the members that its answers use.
    HttpServer _http{{}, [this](const IncomingRequest& request) { return Answer(request); }};
};

// Simulates a downloaded configuration that names another server.
struct MovingConfigLoader final : RemoteConfigLoader {
    std::string newUrl;
    bool hasLoaded = false;

    // Loads the real configuration first and changes only the server's address. hasLoaded is set
    // after that and only on success, so a test that waits for it knows that the replaced address
    // was delivered.
    Task<std::optional<Config>> LoadRemoteConfig(std::string cdnURL) override {
        std::optional<Config> config = co_await RemoteConfigLoader::LoadRemoteConfig(std::move(cdnURL));
        if (config)
            config->appServerURL = newUrl;
        hasLoaded = config.has_value();
        co_return config;
    }
};

struct ServersTest : AppTest {
    static constexpr auto Email = "ada@example.org";
    static constexpr auto Password = "correct horse";

    // Two levels deep, because SetLastServer writes into a sibling of the data folder, which must
    // also lie inside the test's temporary folder.
    ServersTest() { DataFolder::Override(folder.Path() / "share" / "warren"); }

    void Play(const std::string& server = {}, const std::string& link = {}) {
        Start(server, link);
        ASSERT_TRUE(WaitUntil([this] { return CanPlay() && User::IsLoggedIn(); })) << Message();
    }

    // `server` is the folder with the server's e-mails. One of them contains the link that confirms the account.
    void SignUp(const std::filesystem::path& server = OwnBackend::Folder(), const std::string& email = Email,
                const std::string& password = Password) {
        // An account takes three steps: it is created, confirmed through the e-mail that the
        // server wrote into its folder, and then logged in to. The id in the response tells which
        // e-mail to open.
        auto& users = app->Client<RemoteUserManager>();
        CreateAccountRequest request;
        request.email = email;
        request.password = password;
        request.usernameDisplay = "Ada";
        const auto made = Await(users.CreateAccount(request, nullptr));
        ASSERT_TRUE(made.success);
        ASSERT_NE(FollowEmailLink(server, "confirm-" + made.success->responseObject.id, password), "");
        ASSERT_TRUE(Await(users.Login(email, password, nullptr)).success);
    }
    static void SetLastServer(const std::string& address) {
        // Files::Write returns an error if it fails, hence ASSERT_FALSE. The desktop entry carries
        // the server's address in its command line.
        ASSERT_FALSE(Files::Write(DataFolder::Path().parent_path() / "applications" / "warren.desktop",
                                  DesktopEntry::TextFor("warren", {"--server", "http://" + address + "/"})));
    }
    // The id of the player who is logged in after a start with this server.
    std::string PlayerAt(const std::string& server) {
        Start(server);
        // EXPECT instead of ASSERT, because a fatal assertion can't be used in a function that
        // returns a value.
        EXPECT_TRUE(WaitUntil([] { return User::IsLoggedIn(); })) << Message();
        // Copied before Close, since the current user belongs to the running game.
        std::string id = User::Current().id;
        Close();
        return id;
    }
};

TEST_F(ServersTest, VisitingAServerNeitherRevealsNorChangesTheLoginAtHome) {
    Play();
    SignUp();
    const std::string home = User::Current().id;
    const std::string token = UserDevice::Current().token;
    // Unlike the login, the settings of the device should apply on every server, so the loop below
    // looks for this volume.
    UserDevice::Current().settings->musicVolume = 0.25f;
    UserDevice::Save();
    Close();

    const TemporaryFolder theirs;
    CuriousServer friends(theirs.Path());
    std::string guest;
    const std::string sameMachine = "localhost" + friends.Address().substr(friends.Address().find(':'));
    // Three ways to write one address: with scheme, path and stray white space, with a slash at
    // the end, and with another name for the host. All must lead to the same guest.
    for (const std::string& copied :
         {" http://" + friends.Address() + "/join\n", friends.Address() + "/", sameMachine}) {
        Play(copied);
        EXPECT_NE(User::Current().id, home);
        // On the first round there is no earlier guest to compare with.
        EXPECT_TRUE(guest.empty() || guest == User::Current().id)
            << "the other server must recognise its returning guest";
        guest = User::Current().id;
        EXPECT_EQ(UserDevice::Current().settings->musicVolume, 0.25f);
        Close();
    }
    const std::string received = friends.Received();
    // Proves that the visits were recorded. Otherwise the searches below would find no secret
    // merely because nothing had arrived.
    EXPECT_NE(received.find("/users/login/v2/guest"), std::string::npos);
    for (const std::string& secret : {std::string(Email), std::string(Password), token})
        EXPECT_EQ(received.find(secret), std::string::npos) << secret;

    Play();
    EXPECT_EQ(User::Current().id, home);
    EXPECT_EQ(User::Current().email, Email);
    EXPECT_EQ(UserDevice::Current().token, token);
}

TEST_F(ServersTest, OldSharedLoginBelongsToTheLastServer) {
    const TemporaryFolder theirs;
    CuriousServer friends(theirs.Path());
    Play(friends.Address());
    const std::string guest = User::Current().id;
    Close();
    // Moves the files to where an earlier version of the game kept them.
    const std::filesystem::path data = DataFolder::Path();
    std::filesystem::copy(data / "servers" / Url::Escape(friends.Address()) / "device", data / "device",
                          std::filesystem::copy_options::overwrite_existing);
    std::filesystem::remove_all(data / "servers");
    std::filesystem::remove(data / "preferences.json");
    // The desktop entry tells which server was used last, and so whose login the shared file
    // holds.
    ASSERT_NO_FATAL_FAILURE(SetLastServer(friends.Address()));

    // Starts at home first. This must not take over the old login or lose it, as the next start
    // still expects the same guest at the other server.
    Play();
    Close();
    Play(friends.Address());
    EXPECT_EQ(User::Current().id, guest);
}

// The files of this device, without the data of the player's own backend.
std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder) {
    // Collects the names before returning, so callers can delete or copy files without disturbing
    // the iteration.
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        const std::filesystem::path name = file.path().lexically_relative(folder);
        // Compares the first part of the relative path, which leaves out everything below the own
        // backend's folder.
        if (file.is_regular_file() && *name.begin() != OwnBackend::Folder().filename())
            files.push_back(name);
    }
    return files;
}

void Restore(const std::filesystem::path& kept) {
    // Deletes the present files first, so that none created since the copy was made survive, and
    // because copy fails if its target exists. The own backend's data stays, so the accounts in it
    // remain valid.
    const std::filesystem::path data = DataFolder::Path();
    for (const std::filesystem::path& file : FilesIn(data))
        std::filesystem::remove(data / file);
    for (const std::filesystem::path& file : FilesIn(kept)) {
        std::filesystem::create_directories((data / file).parent_path());
        std::filesystem::copy(kept / file, data / file);
    }
}

TEST_F(ServersTest, MissingFilesNeitherLoseNorRevealALogin) {
    const TemporaryFolder theirs;
    const TemporaryFolder kept;
    CuriousServer friends(theirs.Path());
    Play(friends.Address());
    // The two accounts differ in e-mail and password, so the recorded text shows which of them was
    // sent. The macro ends the test if an assertion inside the helper fails.
    ASSERT_NO_FATAL_FAILURE(SignUp(theirs.Path(), "eve@example.org", "battery staple"));
    const std::string there = User::Current().id;
    Close();
    Play();
    ASSERT_NO_FATAL_FAILURE(SignUp());
    const std::string home = User::Current().id;
    const std::string token = UserDevice::Current().token;
    Close();
    // This entry lies outside the data folder, so it is not among the files that get lost, and it
    // names the other server during every round.
    ASSERT_NO_FATAL_FAILURE(SetLastServer(friends.Address()));
    for (const std::filesystem::path& file : FilesIn(DataFolder::Path())) {
        std::filesystem::create_directories((kept.Path() / file).parent_path());
        std::filesystem::copy(DataFolder::Path() / file, kept.Path() / file);
    }

    // Each round starts from the complete set and lacks exactly one file.
    for (const std::filesystem::path& lost : FilesIn(kept.Path())) {
        SCOPED_TRACE(lost);
        Restore(kept.Path());
        std::filesystem::remove(DataFolder::Path() / lost);
        // The other server comes first, so a login that is taken for the wrong one would be sent
        // there before home is tried.
        EXPECT_EQ(PlayerAt(friends.Address()), there);
        EXPECT_EQ(PlayerAt({}), home);
    }
    const std::string received = friends.Received();
    // The password for this server does belong in its record. Finding it shows that passwords
    // would be readable there, which gives the searches below their meaning.
    EXPECT_NE(received.find("battery staple"), std::string::npos);
    for (const std::string& secret : {std::string(Email), std::string(Password), token})
        EXPECT_EQ(received.find(secret), std::string::npos) << secret;
}

TEST_F(ServersTest, MovingTheOldSharedLoginCanBeInterrupted) {
    const TemporaryFolder theirs;
    CuriousServer friends(theirs.Path());
    Play(friends.Address());
    ASSERT_NO_FATAL_FAILURE(SignUp(theirs.Path()));
    const std::string ada = User::Current().id;
    Close();
    const std::filesystem::path data = DataFolder::Path();
    const std::filesystem::path there = data / "servers" / Url::Escape(friends.Address());
    const TemporaryFolder kept;
    // Puts the login's files side by side at the top of the folder, as in the old layout with a
    // single shared login.
    for (const char* name : {"user", ".user.previous", "device"})
        std::filesystem::copy(there / name, kept.Path() / name);
    std::filesystem::copy(data / "user_key", kept.Path() / "user_key");
    ASSERT_NO_FATAL_FAILURE(SetLastServer(friends.Address()));

    const std::vector<std::string> moved = {".user.previous", "user"};
    // Stops the move after 0, 1 or 2 files. With a count of 1, for example, .user.previous is
    // already in the server's folder while user and device are still in the old place.
    for (size_t count = 0; count <= moved.size(); ++count) {
        SCOPED_TRACE(count);
        Restore(kept.Path());
        // Restore removes files but no folders, so this one may exist already, which
        // create_directories accepts.
        std::filesystem::create_directories(there);
        for (size_t i = 0; i < count; ++i)
            std::filesystem::rename(data / moved[i], there / moved[i]);
        // The start at home comes while the move is incomplete. It must not use Ada's login, and
        // must leave it usable for the start at her server.
        EXPECT_NE(PlayerAt({}), ada);
        EXPECT_EQ(PlayerAt(friends.Address()), ada);
    }
}

// A login that worked before may be refused: the server was started with other data, or the password was changed on
// another device.
TEST_F(ServersTest, RefusedLoginIsKeptAndReported) {
    const TemporaryFolder theirs;
    const TemporaryFolder others;
    LocalBackend::Settings settings;
    settings.data.folder = theirs.Path();
    auto backend = std::make_unique<LocalBackend>(settings);
    const std::string url = backend->Url();
    // Later backends reuse the port, so that the url stays the same and the game takes them for
    // the same server.
    settings.http.port = backend->Port();
    const auto isAskedToLogIn = [this] {
        return WaitUntil([this] {
            // The scene is not looked at during a transition; null then means that the wait goes
            // on.
            const auto* scene = app->Transitioner().IsTransitioning() ? nullptr : PlayScene();
            return scene && scene->Menu().CurrentPageData() == ZBPageData::LoginPageData();
        });
    };
    Play(url);
    ASSERT_NO_FATAL_FAILURE(SignUp(theirs.Path()));
    const std::string ada = User::Current().id;
    Close();

    // The old backend has to release the port before its successor can listen on it.
    backend.reset();
    settings.data.folder = others.Path();
    backend = std::make_unique<LocalBackend>(settings);
    Play(url);
    // This data has no account for Ada, so the game plays as somebody else, but it must say so and
    // ask for the login.
    EXPECT_NE(User::Current().id, ada);
    EXPECT_TRUE(isAskedToLogIn());
    EXPECT_EQ(ToastText(), "The e-mail address or the password is wrong.");
    Close();

    backend.reset();
    settings.data.folder = theirs.Path();
    backend = std::make_unique<LocalBackend>(settings);
    // With the first data back, the stored login works again without any input, so the refusal
    // can't have deleted it.
    EXPECT_EQ(PlayerAt(url), ada);

    // Acts as the other device: it changes the password while the game is closed, which makes the
    // stored one wrong.
    TestClient elsewhere(backend->Port(), "an0ther0device0that0she0plays0on");
    elsewhere.LogIn(Email, Password);
    ASSERT_EQ(
        elsewhere.Send("PUT", "/users/changePassword", R"({"password":"correct horse","newPassword":"battery staple"})")
            .status,
        200);
    Play(url);
    ASSERT_TRUE(isAskedToLogIn());
    RunTicks(20);
    const Component& page = *PlayScene()->Menu().Page().PageContent();
    // The e-mail address is filled in from the refused login, but the password has to be typed
    // again.
    EXPECT_EQ(Child<TextField>(page, "email").Text(), Email);
    EXPECT_EQ(Child<TextField>(page, "password").Text(), "");
    ASSERT_TRUE(Child<Button>(page, "guest").Owner().IsActiveInHierarchy());
    Child<Button>(page, "guest").Click(); // plays as a guest, which deletes the old login
    ASSERT_TRUE(WaitUntil([] { return !Credential::CachedCredential(); }));
    Close();
    Play(url);
    // Gives the login page time to appear, since a check right after the start could pass too
    // early.
    RunTicks(60);
    EXPECT_FALSE(PlayScene()->IsPulloutMenuDisplayed());
}

// Narrows the differing fields to those that may be updated remotely. If two records differ in
// three fields and one of these is not such a setting, two names remain.
template<class T> std::vector<std::string_view> DifferingSettings(const T& a, const T& b) {
    const std::vector<std::string_view> settings = RecordOf<T>().RemoteUpdatableProperties();
    std::vector<std::string_view> names = DifferingFields(a, b);
    std::erase_if(names, [&](std::string_view name) { return std::ranges::find(settings, name) == settings.end(); });
    return names;
}

TEST_F(ServersTest, SettingsAreKeptForTheNextStart) {
    Play();
    UserData& data = UserData::Current();
    data.notificationsEnabledByType["0"] = false;
    data.batterySaveEnabled = data.screenShakeEnabled = true;
    data.postProcessingEnabled = false;
    data.trackingPermissionState = TrackingPermissionState::Denied;
    ZBPUserAppData& appData = ZBPUserAppData::Current();
    appData.notificationsEnabledByType["3"] = false;
    appData.createAccountModalDisplayedAt = "2026-01-01T00:00:00Z";
    appData.spectateEnabled = false;
    appData.ignoreEditPublishedLevelWarning = true;
    // Compares with the defaults: a setting that keeps its default would be missing from the
    // count. A newly added setting thus fails here until the test changes it too.
    EXPECT_EQ(DifferingSettings(data, UserData()).size(), RecordOf<UserData>().RemoteUpdatableProperties().size())
        << "this test must change every setting";
    EXPECT_EQ(DifferingSettings(appData, ZBPUserAppData()).size(),
              RecordOf<ZBPUserAppData>().RemoteUpdatableProperties().size());
    // Copies, because the next start fills the current records anew and the references above would
    // show the new values.
    const UserData setData = data;
    const ZBPUserAppData setAppData = appData;
    app->SetLanguageCode("ja");
    app->Settings().Send();
    EXPECT_TRUE(WaitUntil([&] {
        // Asks the backend itself on each try, as the local user already has the new language
        // before anything is sent.
        const auto known = Await(app->Client<RemoteUserManager>().GetProperty("language", nullptr));
        return known.success && known.success->responseObject.language == "ja";
    })) << "the backend must receive the language, which is sent last";
    Close();

    Play();
    EXPECT_EQ(DifferingSettings(UserData::Current(), setData), std::vector<std::string_view>());
    EXPECT_EQ(DifferingSettings(ZBPUserAppData::Current(), setAppData), std::vector<std::string_view>());
    EXPECT_EQ(User::Current().language, "ja");
}

// The player forbids others to watch while the backend is away. The backend must learn that as soon as it is back.
TEST_F(ServersTest, SettingsChangedWithoutBackendAreSentLater) {
    const TemporaryFolder theirs;
    LocalBackend::Settings settings;
    settings.data.folder = theirs.Path();
    auto backend = std::make_unique<LocalBackend>(settings);
    settings.http.port = backend->Port();
    const std::string url = backend->Url();
    // Reads the backend's database directly, so the answer doesn't depend on what the game
    // believes. SQLite's ->> turns a JSON true into 1 and false into 0.
    const auto knows = [&](bool isWatched) {
        return WaitUntil([&] {
            Database data(theirs.Path() / "backend.sqlite");
            Rows rows = data.Select("SELECT appData ->> 'spectateEnabled' FROM users WHERE id = ?", User::Current().id);
            return rows.Next() && (rows.Integer(0) != 0) == isWatched;
        });
    };
    Play(url);
    // Leaves the backend stopped, so that the caller decides when it returns. The ticks give the
    // sending time to fail.
    const auto setWhileItIsAway = [&](bool isWatched) {
        backend.reset();
        ZBPUserAppData::Current().spectateEnabled = isWatched;
        app->Settings().Send();
        RunTicks(60);
    };
    ASSERT_NO_FATAL_FAILURE(setWhileItIsAway(false));
    backend = std::make_unique<LocalBackend>(settings);
    // The game is still running and nobody calls Send again, so it has to notice by itself that
    // the backend is back.
    EXPECT_TRUE(knows(false));

    ASSERT_NO_FATAL_FAILURE(setWhileItIsAway(true));
    // This time the game closes before the backend returns, so the unsent change must outlast it
    // on the device.
    Close();
    backend = std::make_unique<LocalBackend>(settings);
    Play(url);
    // The backend still holds false from the first half. Loading that at the start must not
    // overwrite the newer choice of the player.
    EXPECT_TRUE(ZBPUserAppData::Current().spectateEnabled);
    EXPECT_TRUE(knows(true));
}

TEST_F(ServersTest, LinkOpensTheServerItNames) {
    const TemporaryFolder theirs;
    CuriousServer friends(theirs.Path());
    Play({}, "warren://kingdomPlay?server=" + friends.Address());
    // No backend of its own runs while the game is at the server that the link names.
    EXPECT_EQ(app->GetOwnBackend(), nullptr);
    Close();
    Play();
    ASSERT_NE(app->GetOwnBackend(), nullptr) << "the link must change the server for one start only";
    // A link that arrives while the game runs doesn't switch the server, but has to lead to a
    // message.
    app->Links().OnDeepLinkActivated("warren://?server=" + friends.Address());
    EXPECT_TRUE(WaitUntil([&] { return !ToastText().empty(); }))
        << "the player must be told that the link belongs to another server";
    const std::string own = ServerContext::Instance().url;
    Close();
    // The own backend has no such level, so the modal for removed levels shows that the link was
    // understood and answered at home.
    Start({}, own + "/l/ABCDEF");
    EXPECT_TRUE(WaitUntil([this] { return Message() == "LevelRemovedModal"; })) << Message();
    ASSERT_NE(app->GetOwnBackend(), nullptr);
    EXPECT_EQ(ServerContext::Instance().url, own)
        << "the player's own backend must keep its address, so that links to it still work";
}

TEST_F(ServersTest, RemoteConfigurationReplacesOnlyAConfiguredServer) {
    const TemporaryFolder content;
    const TemporaryFolder data;
    CuriousServer shipped(data.Path() / "shipped");
    CuriousServer remote(data.Path() / "remote");
    const std::string shippedUrl = "http://" + shipped.Address();
    const std::string remoteUrl = "http://" + remote.Address();
    // Works on a copy of the resources, so that the configuration can be changed without touching
    // the real files.
    std::filesystem::copy(Resources::Folder(), content.Path(), std::filesystem::copy_options::recursive);
    Config config = Config::LoadConfig(Env::FromDefines());
    config.appServerURL = shippedUrl;
    const std::string name(Env::EnvironmentName(Env::FromDefines()));
    // The file is named after the environment, as this is the one that the game reads for this
    // build.
    ASSERT_FALSE(Files::Write(content.Path() / "config" / (name + ".json"), ToJson(config)));

    Resources::Override(content.Path());
    auto ownedLoader = std::make_unique<MovingConfigLoader>();
    // Ownership passes to Config below. The reference stays valid until the loader is replaced at
    // the end of the test.
    MovingConfigLoader& loader = *ownedLoader;
    loader.newUrl = remoteUrl;
    Config::RemoteConfigLoader() = std::move(ownedLoader);
    // Waits until the remote configuration has arrived before it reads the address. Otherwise the
    // two cases that expect no replacement could pass just because it was still loading.
    const auto playedAt = [&](const std::string& server, const std::string& link) {
        loader.hasLoaded = false;
        Play(server, link);
        EXPECT_TRUE(WaitUntil([&] { return loader.hasLoaded; }));
        const std::string url = ServerContext::Instance().url;
        Close();
        return url;
    };
    // Nobody chose a server here, so the address from the remote configuration takes the place of
    // the shipped one.
    EXPECT_EQ(playedAt({}, {}), remoteUrl);
    EXPECT_EQ(playedAt(shipped.Address(), {}), shippedUrl) << "the server that the player chose must not be replaced";
    EXPECT_EQ(playedAt({}, "warren://kingdomPlay?server=" + shipped.Address()), shippedUrl)
        << "the server that the link names must not be replaced";
    // The loader and the resource folder are global, so both are reset for the tests that follow.
    // The temporary copy is deleted when this test ends.
    Config::RemoteConfigLoader() = std::make_unique<RemoteConfigLoader>();
    Resources::Override({});
}

} // namespace
} // namespace warren
