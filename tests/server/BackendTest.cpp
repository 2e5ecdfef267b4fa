#include "backend/OwnMachine.h"
#include "backend/RequestFailureInfo.h"
#include "backend/Signature.h"
#include "backend/records/AdImpression.h"
#include "backend/records/CDNManifest.h"
#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"
#include "backend/records/ReferenceData.h"
#include "backend/records/UserLevelSession.h"
#include "client/EmailReader.h"
#include "client/TestClient.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "server/BundleFolder.h"
#include "server/LocalBackend.h"
#include "server/Outbox.h"
#include "server/Passwords.h"
#include "server/Translations.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <gtest/gtest.h>
#include <latch>
#include <thread>

namespace warren {

class BackendTest : public testing::Test {
protected:
    static LocalBackend::Settings In(const TemporaryFolder& folder) {
        LocalBackend::Settings settings;
        settings.data.folder = folder.Path();
        settings.data.admins = {"ada@example.org"};
        return settings;
    }

    static RequestError Refused(const TestClient::Answer& answer, int status) {
        EXPECT_EQ(answer.status, status) << answer.body;
        const auto response = answer.As<ErrorResponse>();
        EXPECT_TRUE(response.error && !response.error->message.empty()) << answer.body;
        return response.error.value_or(RequestError());
    }

    void SetUp() override { ASSERT_FALSE(LocalBuilderItemManager::LoadShipped()); }

    TemporaryFolder folder;
    LocalBackend backend{In(folder)};
    TestClient client{backend.Port()};
};

TEST_F(BackendTest, ASecondServerDoesNotShareThePort) {
    const TemporaryFolder another;
    LocalBackend::Settings settings = In(another);
    settings.http.port = backend.Port();
    EXPECT_THROW(LocalBackend{settings}, std::runtime_error);
    EXPECT_TRUE(std::filesystem::is_empty(another.Path())) << "a server that fails to start must not write data";
    settings.http.takesOtherPort = true;
    EXPECT_NE(LocalBackend(settings).Port(), backend.Port());
}

TEST_F(BackendTest, SharedLinksShowAPageThatOpensTheGame) {
    client.language = "de-DE,de;q=0.9";
    const TestClient::Answer page = client.Send("GET", "/l/a%22%3Eb");
    EXPECT_EQ(page.status, 200);
    const std::string server = "127.0.0.1:" + std::to_string(backend.Port());
    EXPECT_NE(page.body.find("href=\"warren://play/a%22%3Eb?server=" + server + "\">Spiel öffnen</a>"),
              std::string::npos)
        << page.body;
    for (const char* link : {"/g/CODE", "/g/CODE."}) // the second link was copied together with a full stop
        EXPECT_NE(client.Send("GET", link).body.find("warren://redeemCode/CODE?"), std::string::npos) << link;
    EXPECT_EQ(client.Send("GET", "/users/login").status, 200);
    const std::string here = "<b>./play --server http://" + OwnMachine::ReachableAddress(server) + "</b>";
    EXPECT_NE(client.Send("GET", "/join").body.find(here), std::string::npos);
}

TEST_F(BackendTest, AGameThatIsTooOldIsToldToUpdate) {
    const auto ask = [this](const char* version) {
        return client.Send("GET", "/referenceData/v2", "", {{"App-Version", version}});
    };
    EXPECT_EQ(Refused(ask("0.9.12"), 400).code, RequestError::Code::ClientUnsupported);
    EXPECT_EQ(ask("1.0.0").status, 200);
    EXPECT_EQ(ask("1.10").status, 200);
}

TEST_F(BackendTest, GuestPlaysTheFirstLevelAndIsPaidOnce) {
    const auto reference = client.Send("GET", "/referenceData/v2").As<ZBPReferenceData>();
    EXPECT_EQ(reference.kingdomIndex.goldCount, 3 * reference.levelIndexById.Size());
    EXPECT_NE(reference.builderItemByName.Find("rabbit"), nullptr);

    const ZBPLoginResponse login = client.LogInAsGuest();
    EXPECT_TRUE(login.user.confirmedAt.empty());
    EXPECT_EQ(login.userAppData.sessionCount, 1);
    EXPECT_EQ(login.userData.inventory.hint, 3);

    const std::string levelId = reference.levelPackIndexById.begin()->second.levels[0];
    const auto play = client.Send("GET", "/levels/" + levelId + "/kingdomPlay").As<PlayLevelResponse>();
    EXPECT_TRUE(play.level.LoadLevelDefinition());
    EXPECT_FALSE(play.level.validation) << "players must not get the solution";
    ASSERT_TRUE(play.userLevelData);

    // Sends the changes twice, as after a lost response. The fourth bit of the mask stands for a piece of gold that
    // isn't in the level.
    const std::string changes = R"({"plays":1,"wonAt":"2026-01-01T00:00:00Z","goldFoundMask":13,"timePlayed":9000})";
    for (int i = 0; i < 2; ++i) {
        const auto answer = client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, changes);
        EXPECT_EQ(answer.As<UpdateUserLevelDataResponse>().goldRemaining, 20) << answer.body;
    }

    UserLevelReplay replay;
    replay.jsonReplay = R"({"randomSeed":7})";
    replay.tickDuration = 40;
    const UserLevelSession session(play.level.definitionHash, {replay});
    EXPECT_EQ(client.Send("POST", "/userLevelSessions/level/" + levelId, ToJson(session)).status, 200);

    const std::string packId = reference.levelPackIndexById.begin()->first;
    const auto pack =
        client.Send("GET", "/levelPacks/v2/" + packId + "/progress").As<GetKingdomLevelPackProgressResponse>();
    const LevelProgress* level = pack.levelPackProgress.levelProgressById.Find(levelId);
    ASSERT_NE(level, nullptr);
    EXPECT_EQ(level->progressState, ProgressState::Completed);
    EXPECT_EQ(pack.levelPackProgress.progressState, ProgressState::None) << "the second level isn't won yet";
    EXPECT_EQ(pack.levelPackProgress.goldFoundCount, 2);

    // The same device logs in as the same guest, who continues where the game was left.
    const ZBPLoginResponse again = client.LogInAsGuest();
    EXPECT_EQ(again.user.id, login.user.id);
    EXPECT_TRUE(again.userAppData.lastActivityDeepLink.ends_with("://kingdomPlay"));
    const auto progress = [&] {
        return client.Send("GET", "/kingdoms/" + reference.kingdomIndex.id + "/progress")
            .As<GetKingdomProgressResponse>();
    };
    EXPECT_EQ(progress().kingdomProgress.completedLevelsCount, 1);
    const auto resumed = [&] {
        const std::string announced = progress().currentLevelId;
        const std::string id = client.Send("GET", "/levels/resumeKingdomPlay").As<PlayLevelResponse>().level.id;
        EXPECT_EQ(id, announced);
        return id;
    };
    const std::vector<std::string>& levels = reference.levelPackIndexById.Find(packId)->levels;
    EXPECT_EQ(resumed(), levels[1]) << "after a win, the next level must follow";
    client.Send("GET", "/levels/" + levelId + "/kingdomPlay");
    EXPECT_EQ(resumed(), levels[1]) << "replaying a won level must not change where the game continues";
    client.Send("GET", "/levels/" + levels[2] + "/kingdomPlay");
    client.Send("GET", "/kingdoms/" + reference.kingdomIndex.id + "/lobbyPlay");
    EXPECT_EQ(resumed(), levels[2]) << "the game must continue with the unfinished level";
    EXPECT_TRUE(client.LogInAsGuest().userAppData.lastActivityDeepLink.ends_with("://kingdomPlay"))
        << "the player has left the lobby";
}

TEST_F(BackendTest, EveryLobbyAndLevelOfTheKingdomCanBePlayed) {
    const auto reference = client.Send("GET", "/referenceData/v2").As<ZBPReferenceData>();
    client.LogInAsGuest();
    std::vector<std::string> paths = {"/kingdoms/" + reference.kingdomIndex.id + "/lobbyPlay"};
    for (const auto& [id, realm] : reference.realmIndexById)
        paths.push_back("/realms/" + id + "/lobbyPlay");
    for (const auto& [id, level] : reference.levelIndexById)
        paths.push_back("/levels/" + id + "/kingdomPlay");
    for (const std::string& path : paths) {
        const auto play = client.Send("GET", path).As<PlayLevelResponse>();
        if (play.userLevelData)
            client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"wonAt":"2026-01-01T00:00:00Z"})");
        const auto definition = play.level.LoadLevelDefinition();
        ASSERT_TRUE(definition) << path << ": " << definition.Error();
        EXPECT_EQ((*definition)->GetHashCode(), play.level.definitionHash) << path;
    }
    const auto progress =
        client.Send("GET", "/kingdoms/" + reference.kingdomIndex.id + "/progress").As<GetKingdomProgressResponse>();
    EXPECT_EQ(progress.realmProgressById.Size(), reference.kingdomIndex.realms.size());
}

TEST_F(BackendTest, TheNumberOfPlaysPerDayIsLimited) {
    client.LogInAsGuest();
    for (int i = 1; i <= 20; ++i) {
        const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
        EXPECT_EQ(client.Send("GET", "/levels/forest_1/kingdomPlay").status, 200)
            << "a repeated request must not cost a play";
        ASSERT_TRUE(play.userLevelData);
        client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"plays":)" + std::to_string(i) + "}");
    }
    EXPECT_EQ(Refused(client.Send("GET", "/levels/forest_1/kingdomPlay"), 400).code, RequestError::Code::OutOfPlays);
    EXPECT_EQ(client.Send("GET", "/levels/resumeKingdomPlay").status, 200) << "continuing a level must not cost a play";
}

TEST_F(BackendTest, GemsForAnAdAreGivenOnceADay) {
    client.LogInAsGuest();
    const CreateAdImpressionRequest gems{.productId = CreateAdImpressionRequest::NotificationGems};
    const auto begin = [&] { return client.Send("POST", "/adImpressions", ToJson(gems)).As<AdImpression>(); };
    const AdImpression first = begin();
    const AdImpression second = begin();
    const auto complete = [this](const AdImpression& impression, const char* request) {
        return client.Send("PUT", "/adImpressions/v2/" + impression.id + "/complete", ToJson(impression),
                           {{"Request-Id", request}});
    };
    const auto answer = complete(first, "one");
    EXPECT_EQ(answer.As<InventoryRewards>().rewards.size(), 1) << answer.body;
    EXPECT_EQ(complete(first, "one").body, answer.body) << "a retry must get the same response";
    const RequestError late = Refused(complete(second, "two"), 404);
    EXPECT_EQ(late.code, RequestError::Code::SoldOut);
    EXPECT_EQ(late.message, "You already have this.");
}

TEST_F(BackendTest, UnusualEmailAddressesAreRefused) {
    const auto signUp = [this](const std::string& email) {
        CreateAccountRequest request;
        request.email = email;
        request.password = "correct horse";
        request.usernameDisplay = "Ada";
        return client.Send("POST", "/users/signup", ToJson(request));
    };
    client.LogInAsGuest();
    for (const char* form :
         {"Ada<ada@example.org>", "ada(1)@example.org", "ada@example.org,eve@example.org", "ada@example.org;",
          "\"ada\"@example.org", "ada\u200B@example.org", "ada@exam\u00ADple.org", "ada@ｅxample.org",
          "ada@example.org.", "ada@example..org", "ada@[127.0.0.1]", "ada @example.org", "ada@example.org\n",
          "ada@example@example.org", "@example.org", "ada@example"})
        EXPECT_EQ(Refused(signUp(form), 400).message, "This is no e-mail address.") << form;
    EXPECT_EQ(signUp("Ada.O'Lace_1+games@mail-2.example.co.uk").status, 200);
}

TEST_F(BackendTest, SignUpKeepsWhatTheGuestHas) {
    const std::string guest = client.LogInAsGuest().user.id;
    EXPECT_EQ(client.SignUp("Ada@Example.org", folder.Path()), guest);
    EXPECT_EQ(Refused(client.Send("POST", "/users/signup",
                                  R"({"email":"ada@example.org","password":"12345678","usernameDisplay":"Eve"})"),
                      400)
                  .code,
              RequestError::Code::Unknown);
    EXPECT_NE(client.LogInAsGuest().user.id, guest) << "a guest login must not open the signed-up account";

    client.language = "de";
    EXPECT_EQ(Refused(client.LogIn("ada@example.org", "wrong horse"), 400).message,
              "E-Mail-Adresse oder Passwort ist falsch.");
    const auto login = client.LogIn("ada@example.org", "correct horse").As<ZBPLoginResponse>();
    EXPECT_EQ(login.user.id, guest);
    EXPECT_TRUE(login.user.isAdmin);
    EXPECT_FALSE(login.user.confirmedAt.empty());

    Refused(client.Send("POST", "/users/login/v2", R"({"email":"ada@example.org","password":"correct horse"})"), 400);
    TestClient other(backend.Port(), "another device of the same Ada..");
    other.LogIn("ada@example.org", "correct horse");
    EXPECT_EQ(
        client.Send("PUT", "/users/changePassword", R"({"password":"correct horse","newPassword":"new horse"})").status,
        200);
    Refused(other.Send("GET", "/users"), 401);
    EXPECT_EQ(other.Send("GET", "/users/logout").status, 200) << "the client would repeat a failed logout forever";
    EXPECT_EQ(client.Send("GET", "/users").status, 200);

    EXPECT_EQ(client.Send("POST", "/users/deleteAccount", R"({"password":"new horse"})").status, 200);
    Refused(client.Send("GET", "/users"), 401);
    Refused(client.LogIn("ada@example.org", "new horse"), 400);
}

TEST_F(BackendTest, OnlyAdministratorsCanUseAdministratorCalls) {
    Router router;
    AddAllCalls(router);
    TestClient stranger(backend.Port(), "somebody who has never logged in");
    TestClient guest(backend.Port(), "somebody who plays without a name");
    guest.LogInAsGuest();
    client.LogInAsGuest();
    client.SignUp("eve@example.org", folder.Path());
    ASSERT_EQ(client.LogIn("eve@example.org", "correct horse").status, 200);
    const auto refuse = [&](const std::string& verb, const std::string& path, const std::string& json) {
        Refused(stranger.Send(verb, path, json), 401);
        for (TestClient* player : {&guest, &client})
            EXPECT_EQ(Refused(player->Send(verb, path, json), 400).message, "You can't do that.")
                << verb << " " << path;
    };
    for (const Router::Route& route : router.Routes()) {
        std::string path;
        for (const std::string& piece : route.path)
            path += piece.starts_with('{') ? "/forest" : "/" + piece;
        if (route.access == Access::Admin)
            refuse(route.verb, path, route.takesBody ? "{}" : "");
    }

    // Players may send these requests for their own levels, but the kingdom's levels belong to no player.
    refuse("GET", "/levels/build/forest_1", "");
    refuse("PUT", "/levels/forest_1", R"({"level":{"name":"Eve's"}})");
    refuse("PUT", "/levels/forest_1/publish", R"({"level":{}})");
    refuse("PUT", "/levels/forest_1/unpublish", "");
    refuse("DELETE", "/levels/forest_1", "");
    refuse("GET", "/levels/forest_1/stats", "");
    refuse("GET", "/userLevelSessions/level/forest_1", "");
    refuse("POST", "/userLevelReplays/forest_1/failure", R"({"isHintTest":true})");
}

TEST_F(BackendTest, AnAnnouncementReachesAllPlayersButSendsNoEmailsAndNeedsNoSpace) {
    TestClient player(backend.Port(), "the device of a player");
    player.LogInAsGuest();
    client.SignUp("ada@example.org", folder.Path());
    ASSERT_EQ(client.LogIn("ada@example.org", "correct horse").status, 200);
    const auto countEmails = [this] {
        using std::filesystem::directory_iterator;
        return std::distance(directory_iterator(Outbox::FolderIn(folder.Path())), directory_iterator());
    };
    const auto before = countEmails();

    LocalBackend::Settings full = In(folder);
    full.data.room = 0;
    const LocalBackend other(full);
    TestClient administrator(other.Port());
    administrator.cookie = client.cookie;
    EXPECT_EQ(administrator.Send("PUT", "/items/notifyNewItems").status, 200);
    const auto badges = player.Send("GET", "/notifications/badges").As<std::vector<NotificationType>>();
    EXPECT_EQ(std::ranges::count(badges, NotificationType::NewItems), 1);
    EXPECT_EQ(countEmails(), before);
}

TEST_F(BackendTest, PlayersCanOnlyChangeTheirOwnData) {
    const ZBPLoginResponse login = client.LogInAsGuest();
    const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
    TestClient thief(backend.Port(), "the thief's device, 32 characters");
    thief.LogInAsGuest();
    Refused(thief.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"goldFoundMask":7})"), 404);
    Refused(thief.Send("GET", "/userLevelSessions/level/forest_1"), 400);

    client.Send("PUT", "/userData",
                R"({"inventory":{"gold":99999},"itemsCount":5,"screenShakeEnabled":false,)"
                R"("notificationsEnabledByType":{"4":false}})");
    const ZBPLoginResponse again = client.LogInAsGuest();
    EXPECT_EQ(again.userData.inventory.gold, login.userData.inventory.gold);
    EXPECT_EQ(again.userData.itemsCount, 0);
    EXPECT_FALSE(again.userData.screenShakeEnabled);
    EXPECT_FALSE(*again.userData.notificationsEnabledByType.Find("4"));
    EXPECT_TRUE(*again.userData.notificationsEnabledByType.Find("0"));

    thief.cookie = "session=stale; Path=/";
    Refused(thief.Send("GET", "/users"), 401);
    thief.cookie.clear();
    thief.deviceToken = "a device that nobody has seen yet";
    Refused(thief.Send("GET", "/users"), 401);
}

// A client without access must get an error about its access, not about the body of its request.
TEST_F(BackendTest, AccessIsCheckedBeforeTheBodyIsParsed) {
    const std::pair<const char*, const char*> calls[] = {
        {"PUT", "/users"},
        {"PUT", "/userData"},
        {"PUT", "/users/changeEmail"},
        {"POST", "/levels/v2"},
        {"PUT", "/levels/forest_1"},
        {"POST", "/userLevelSessions/level/forest_1"},
        {"POST", "/purchases"},
        {"PUT", "/items/rabbit_ivy"},
        {"POST", "/inventory/v2/claim"},
        {"POST", "/giftCodes/redeem"},
    };
    for (const auto& [verb, path] : calls) {
        Refused(client.Send(verb, path, "[1, 2"), 401);
        Refused(client.Send(verb, path), 401);
    }
    client.LogInAsGuest();
    EXPECT_EQ(Refused(client.Send("PUT", "/items/rabbit_ivy", "[1, 2"), 400).message, "You can't do that.");
}

// On a shared computer, an earlier user may have copied the game's files.
TEST_F(BackendTest, ALogoutEndsAllSessionsOfTheDevice) {
    TestClient copy(backend.Port(), client.deviceToken);
    TestClient phone(backend.Port(), "another device of hers, at home");
    copy.LogInAsGuest();
    client.SignUp("bob@example.org", folder.Path());
    for (TestClient* own : {&client, &phone})
        EXPECT_EQ(own->LogIn("bob@example.org", "correct horse").status, 200);
    EXPECT_EQ(copy.Send("GET", "/users").status, 200) << "a second window of the game must stay logged in";
    EXPECT_EQ(client.Send("GET", "/users/logout").status, 200);
    EXPECT_EQ(copy.Send("GET", "/users").status, 401);
    EXPECT_EQ(phone.Send("GET", "/users").status, 200);
}

// Some keyboards send an accent as a character of its own.
TEST_F(BackendTest, PasswordsDontDependOnHowAccentsAreTyped) {
    CreateAccountRequest request;
    request.email = "linh@example.org";
    request.usernameDisplay = "Linh";
    request.password = "ti\u1ebfng Vi\u1ec7t";
    client.LogInAsGuest();
    EXPECT_EQ(client.Send("POST", "/users/signup", ToJson(request)).status, 200);
    TestClient another(backend.Port(), "the token of his other device");
    EXPECT_EQ(another.LogIn(request.email, "tie\u0302\u0301ng Vie\u0323\u0302t").status, 200);
}

// A link for a new password may remain in the browser's history on a shared computer. So only the form that has used it
// can get the password again, in case the response was lost.
TEST_F(BackendTest, AUsedLinkOnlyRepeatsItsResultForTheSameForm) {
    const std::string id = client.SignUp("bob@example.org", folder.Path());
    client.Send("POST", "/users/forgotPassword", R"({"email":"bob@example.org"})");
    std::string letter;
    ASSERT_FALSE(Files::Read(Outbox::FolderIn(folder.Path()) / ("password-" + id + ".html"), letter));
    const size_t begin = letter.find("/newPassword/");
    const std::string link = letter.substr(begin, letter.find('"', begin) - begin);
    const auto send = [&](const std::string& form) {
        return PasswordOn(client.Send("POST", link + "?form=" + form).body);
    };
    const std::string password = send("his");
    EXPECT_FALSE(password.empty());
    EXPECT_EQ(send("his"), password) << "a retry must get the same password";
    EXPECT_EQ(send("another's"), "");
    EXPECT_EQ(client.LogIn("bob@example.org", password).status, 200);
}

TEST_F(BackendTest, ARequestIdIsValidForOneCall) {
    TestClient::Headers once = {{"Request-Id", "a stranger's"}};
    EXPECT_EQ(client.Send("POST", "/users/forgotPassword", R"({"email":"nobody@example.org"})", once).status, 200);
    Router router;
    AddAllCalls(router);
    for (const Router::Route& route : router.Routes()) {
        std::string path;
        for (const std::string& piece : route.path)
            path += piece.starts_with('{') ? "/forest_1" : "/" + piece;
        if (route.access == Access::Player)
            EXPECT_EQ(client.Send(route.verb, path, "", once).status, 401) << route.verb << path;
    }

    client.LogInAsGuest();
    once = {{"Request-Id", "a player's"}};
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(client.Send("POST", "/users/resendConfirmation", R"({"email":"ada@example.org"})", once).status, 200);
    Refused(client.Send("POST", "/users/deleteAccount", "{}", once), 400);
    EXPECT_EQ(client.Send("GET", "/users").status, 200) << "a refused deletion must keep the account";
}

TEST_F(BackendTest, ALostResponseIsKeptDespiteManyLaterRequests) {
    client.LogInAsGuest();
    const auto createLevel = [this](const std::string& id) {
        return client
            .Send("POST", "/levels/v2", R"({"level":{"name":"Mine","gridSize":{"x":5,"y":5},"jsonDefinition":"{}"}})",
                  {{"Request-Id", id}})
            .As<Level>()
            .id;
    };
    const std::string level = createLevel("lost");
    ASSERT_FALSE(level.empty());
    for (int i = 0; i < 50; ++i)
        client.Send("GET", "/levels/shared/VAUVN4", "", {{"Request-Id", "play " + std::to_string(i)}});
    EXPECT_EQ(createLevel("lost"), level);
}

// The password is changed after the login request has arrived.
TEST_F(BackendTest, ALoginFailsIfThePasswordChangesMeanwhile) {
    const std::string id = client.SignUp("bob@example.org", folder.Path());
    Database data(folder.Path() / "backend.sqlite");
    Published published(data);
    const Translations translations({}, {});
    const Outbox outbox(folder.Path());
    const HostNames names({}, "127.0.0.1");
    RateLimits limits;
    WorkLimits workLimits;
    FormResultCache pages;
    const IncomingRequest request;
    std::string found = id;
    std::latch hasBegun(1);
    std::thread thief([&] {
        data.Transaction([&] {
            hasBegun.count_down();
            found = Passwords::FindAccount(
                {data, published, translations, outbox, names, limits, workLimits, pages, request, {}, {}},
                "bob@example.org", "correct horse");
        });
    });
    hasBegun.wait(); // from now on the password is hashed, without the database lock
    data.Transaction([&data] { data.Run("UPDATE users SET password = 'the new one' WHERE password IS NOT NULL"); });
    thief.join();
    EXPECT_EQ(found, "");
}

// The connection is lost while the password is being hashed, and the game retries immediately.
TEST_F(BackendTest, SimultaneousRetriesAreCarriedOutOnce) {
    client.SignUp("bob@example.org", folder.Path());
    client.LogIn("bob@example.org", "correct horse");
    constexpr std::array<const char*, 3> Calls[] = {
        {"PUT", "/users/changePassword", R"({"password":"correct horse","newPassword":"battery staple"})"},
        // Deletes the account, so the retries come without a login.
        {"POST", "/users/deleteAccount", R"({"password":"battery staple"})"},
    };
    for (const auto& [verb, path, body] : Calls) {
        TestClient::Answer answers[4];
        std::vector<std::thread> tries;
        for (TestClient::Answer& answer : answers) {
            tries.emplace_back([&] {
                TestClient again(backend.Port(), client.deviceToken);
                again.cookie = client.cookie;
                answer = again.Send(verb, path, body, {{"Request-Id", path}});
            });
        }
        for (std::thread& each : tries)
            each.join();
        for (const TestClient::Answer& answer : answers)
            EXPECT_EQ(answer.status, 200) << path << ": " << answer.body;
    }
}

TEST_F(BackendTest, AnEmptyFileCanBeDownloaded) {
    const std::string allBundles = std::string(BundleFolder::Path) + "Linux/" + std::string(RemoteBundles::SeedFile);
    EXPECT_EQ(client.Send("GET", allBundles).status, 200) << "the server has no bundles, so the archive is empty";
}

// A malicious web page can point its own domain to this machine.
TEST_F(BackendTest, RequestsForOtherHostNamesAreRefused) {
    const auto ask = [this](const char* name) { return client.Send("GET", "/status", "", {{"Host", name}}).status; };
    for (const char* name : {"localhost", "LocalHost:8080", "127.0.0.1:8080", "192.168.1.7", "[::1]:8080", "[fe80::1]"})
        EXPECT_EQ(ask(name), 200) << name;
    for (const char* name : {"evil.example", "evil.example:8080", "127.0.0.1.evil.example", "localhost.evil.example"})
        EXPECT_EQ(ask(name), 421) << name;
}

TEST_F(BackendTest, EmailLinksUseTheAddressThatOtherMachinesCanReach) {
    const auto linkFor = [](const std::vector<std::string>& names, const std::string& host) {
        const TemporaryFolder another;
        LocalBackend::Settings settings = In(another);
        settings.data.names = names;
        settings.http.host = host;
        const LocalBackend server(settings);
        TestClient player(server.Port());
        const std::string id = player.LogInAsGuest().user.id;
        CreateAccountRequest request;
        request.email = "bob@example.org";
        request.password = "correct horse";
        request.usernameDisplay = "Bob";
        request.signUpAge = 30;
        EXPECT_EQ(player.Send("POST", "/users/signup", ToJson(request), {{"Host", "203.0.113.9"}}).status, 200);
        std::string letter;
        EXPECT_FALSE(Files::Read(EmailFile(another.Path(), "confirm-" + id), letter));
        EXPECT_EQ(letter.find("The game has to be running") != letter.npos, names.empty() && host == "127.0.0.1");
        const size_t begin = letter.find("http");
        std::string address = letter.substr(begin, letter.find("/confirmEmail/", begin) - begin);
        const std::string port = ":" + std::to_string(server.Port());
        return address.ends_with(port) ? address.substr(0, address.size() - port.size()) : address;
    };
    EXPECT_EQ(linkFor({}, "127.0.0.1"), "http://127.0.0.1") << "other machines can't reach this server";
    EXPECT_EQ(linkFor({}, "0.0.0.0"), OwnMachine::ReachableAddress("http://localhost"));
    EXPECT_EQ(linkFor({"burrow.example"}, "0.0.0.0"), "http://burrow.example");
    EXPECT_EQ(linkFor({"https://Burrow.example/"}, "127.0.0.1"), "https://burrow.example")
        << "the configured address of the proxy must be used";
}

// Clients of a proxy don't know the port and the machine behind it.
TEST_F(BackendTest, PagesShowTheAddressOfTheProxy) {
    const TemporaryFolder another;
    LocalBackend::Settings settings = In(another);
    settings.data.names = {"https://burrow.example"};
    const LocalBackend server(settings);
    TestClient browser(server.Port());
    const auto show = [&browser](const char* path, const char* host) {
        return browser.Send("GET", path, "", {{"Host", host}}).body;
    };
    for (const char* host : {"burrow.example", "127.0.0.1:8080"}) { // a proxy may send its own name or this address
        EXPECT_NE(show("/join", host).find("<b>./play --server https://burrow.example</b>"), std::string::npos);
        EXPECT_NE(show("/l/CODE", host).find("href=\"warren://play/CODE?server=https://burrow.example\""),
                  std::string::npos);
    }
    EXPECT_EQ(browser.Send("GET", "/status", "", {{"Host", "evil.example"}}).status, 421);
    EXPECT_NE(show("/confirmEmail/x", "evil.example").find("</html>"), std::string::npos)
        << "browsers must get the error as a page";
}

TEST_F(BackendTest, RateLimitsUseTheNetworkThatTheProxyNamesLast) {
    const auto mayGuess = [this](const std::string& forwardedFor) {
        LoginRequest login;
        login.email = "bob@example.org";
        login.password = "wrong horse";
        login.device.token = client.deviceToken;
        return client.Send("POST", "/users/login/v2", ToJson(login), {{"X-Forwarded-For", forwardedFor}}).status == 400;
    };
    struct {
        std::function<std::string(int)> whoComes;
        std::string another;
    } const networks[] = {
        {[](int i) { return "198.51.100." + std::to_string(i % 250) + ", 203.0.113.7"; },
         "203.0.113.8"}, // the first address was sent by the client itself
        {[](int i) { return "2001:db8:77:" + std::to_string(i) + "::7"; }, "2001:db8:78:1::7"},
        {[](int i) { return i % 2 == 0 ? "203.0.113.9" : "0::FFFF:CB00:7109"; }, "::ffff:203.0.113.10"},
    };
    for (const auto& [whoComes, another] : networks) {
        int guesses = 0;
        while (guesses < 50 && mayGuess(whoComes(guesses)))
            ++guesses;
        EXPECT_GE(guesses, 10);
        EXPECT_LT(guesses, 50);
        EXPECT_TRUE(mayGuess(another));
    }
}

TEST_F(BackendTest, UnchangedReferenceDataIsNotSentAgain) {
    const auto first = client.Send("GET", "/referenceData/v2");
    ASSERT_FALSE(first.eTag.empty());
    const auto second = client.Send("GET", "/referenceData/v2", "", {{"If-None-Match", first.eTag}});
    EXPECT_EQ(second.status, 304);
    EXPECT_TRUE(second.body.empty());
    client.LogInAsGuest();
    EXPECT_TRUE(client.Send("GET", "/levels/resumeKingdomPlay").eTag.empty()) << "this response must not be cached";
}

TEST_F(BackendTest, BodyMustBeSignedByItsDevice) {
    const std::string json = R"({"email":"a@example.org"})";
    const TestClient::Headers forged = {{"Signature", CreateSignature(json, "another device")}};
    Refused(client.Send("POST", "/users/forgotPassword", json, forged), 400);
    EXPECT_EQ(client.Send("POST", "/users/forgotPassword", json).status, 200);
}

} // namespace warren
