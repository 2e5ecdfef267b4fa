#include "backend/OwnMachine.h"
#include "backend/RequestFailureInfo.h"
#include "backend/Signature.h"
#include "backend/records/AdImpression.h"
#include "backend/records/CDNManifest.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"
#include "backend/records/ReferenceData.h"
#include "backend/records/UserLevelSession.h"
#include "client/LetterReader.h"
#include "client/TestClient.h"
#include "engine/Files.h"
#include "engine/TemporaryFolder.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "server/BundleFolder.h"
#include "server/Housekeeping.h"
#include "server/LocalBackend.h"
#include "server/Mailbox.h"
#include "server/Passwords.h"
#include "server/calls/Calls.h"

#include <array>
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
    EXPECT_TRUE(std::filesystem::is_empty(another.Path())) << "it may be the other's data";
    settings.http.takesOtherPort = true;
    EXPECT_NE(LocalBackend(settings).Port(), backend.Port());
}

TEST_F(BackendTest, ALinkOpensThePageThatLeadsIntoTheGame) {
    client.language = "de-DE,de;q=0.9";
    const TestClient::Answer page = client.Send("GET", "/l/a%22%3Eb");
    EXPECT_EQ(page.status, 200);
    const std::string server = "127.0.0.1:" + std::to_string(backend.Port());
    EXPECT_NE(page.body.find("href=\"warren://play/a%22%3Eb?server=" + server + "\">Spiel öffnen</a>"),
              std::string::npos)
        << page.body;
    for (const char* link : {"/g/CODE", "/g/CODE."}) // out of a sentence
        EXPECT_NE(client.Send("GET", link).body.find("warren://redeemCode/CODE?"), std::string::npos) << link;
    EXPECT_EQ(client.Send("GET", "/users/login").status, 200);
    const std::string here = "<b>./play --server http://" + OwnMachine::AddressForFriends(server) + "</b>";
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
    EXPECT_FALSE(play.level.validation) << "the solution is not for players";
    ASSERT_TRUE(play.userLevelData);

    // Twice, as when the first answer was lost; the fourth piece is not in the level.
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
    EXPECT_EQ(pack.levelPackProgress.progressState, ProgressState::None) << "the second level is still to be won";
    EXPECT_EQ(pack.levelPackProgress.goldFoundCount, 2);

    // The same device is the same guest, and goes on where he was.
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
    EXPECT_EQ(resumed(), levels[1]) << "he had just won the first";
    client.Send("GET", "/levels/" + levelId + "/kingdomPlay");
    EXPECT_EQ(resumed(), levels[1]) << "there he goes on, whatever he has played once more";
    client.Send("GET", "/levels/" + levels[2] + "/kingdomPlay");
    client.Send("GET", "/kingdoms/" + reference.kingdomIndex.id + "/lobbyPlay");
    EXPECT_EQ(resumed(), levels[2]) << "he hasn't won it yet";
    EXPECT_TRUE(client.LogInAsGuest().userAppData.lastActivityDeepLink.ends_with("://kingdomPlay"))
        << "he has left the lobby";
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

TEST_F(BackendTest, PlaysOfADayRunOut) {
    client.LogInAsGuest();
    for (int i = 1; i <= 20; ++i) {
        const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
        EXPECT_EQ(client.Send("GET", "/levels/forest_1/kingdomPlay").status, 200) << "the answer may have been lost";
        ASSERT_TRUE(play.userLevelData);
        client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"plays":)" + std::to_string(i) + "}");
    }
    EXPECT_EQ(Refused(client.Send("GET", "/levels/forest_1/kingdomPlay"), 400).code, RequestError::Code::OutOfPlays);
    EXPECT_EQ(client.Send("GET", "/levels/resumeKingdomPlay").status, 200) << "going on is free";
}

TEST_F(BackendTest, TheGemsOfADayAreAnnouncedOnce) {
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
    EXPECT_EQ(complete(first, "one").body, answer.body) << "the first answer may have been lost";
    const RequestError late = Refused(complete(second, "two"), 404);
    EXPECT_EQ(late.code, RequestError::Code::SoldOut);
    EXPECT_EQ(late.message, "You already have this.");
}

// Or one mailbox would be as many persons as somebody likes.
TEST_F(BackendTest, AnAddressIsWrittenInOneWay) {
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
    EXPECT_NE(client.LogInAsGuest().user.id, guest) << "the account is no longer the device's";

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
    EXPECT_EQ(other.Send("GET", "/users/logout").status, 200) << "or the client would log out for ever";
    EXPECT_EQ(client.Send("GET", "/users").status, 200);

    EXPECT_EQ(client.Send("POST", "/users/deleteAccount", R"({"password":"new horse"})").status, 200);
    Refused(client.Send("GET", "/users"), 401);
    Refused(client.LogIn("ada@example.org", "new horse"), 400);
}

TEST_F(BackendTest, OnlyAdministratorsAdminister) {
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

    // Players have these for their own levels, and the kingdom's are nobody's.
    refuse("GET", "/levels/build/forest_1", "");
    refuse("PUT", "/levels/forest_1", R"({"level":{"name":"Eve's"}})");
    refuse("PUT", "/levels/forest_1/publish", R"({"level":{}})");
    refuse("PUT", "/levels/forest_1/unpublish", "");
    refuse("DELETE", "/levels/forest_1", "");
    refuse("GET", "/levels/forest_1/stats", "");
    refuse("GET", "/userLevelSessions/level/forest_1", "");
    refuse("POST", "/userLevelReplays/forest_1/failure", R"({"isHintTest":true})");
}

TEST_F(BackendTest, PlayersChangeOnlyWhatIsTheirs) {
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

// Each was answered by what is wrong with the body.
TEST_F(BackendTest, WhoeverMayNotAskIsToldBeforeHisBodyIsRead) {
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

// His password takes a while to be stretched. Meanwhile he confirms another address, and would have kept the rights of
// the one that he is signing up with.
TEST_F(BackendTest, NoRightsComeWithAnAddressThatIsSignedUpWithWhileAnotherIsConfirmed) {
    CreateAccountRequest request;
    request.email = "eve@example.org";
    request.password = "correct horse";
    request.usernameDisplay = "Eve";
    client.LogInAsGuest();
    const std::string id = client.Send("POST", "/users/signup", ToJson(request)).As<User>().id;
    std::vector<std::thread> others;
    for (int i = 0; i < 12; ++i) {
        others.emplace_back([this, i] {
            TestClient other(backend.Port(), "another device, with the number " + std::to_string(i));
            other.LogIn("nobody@example.org", "correct horse");
        });
    }
    request.email = "ada@example.org";
    others.emplace_back([this, &request] { client.Send("POST", "/users/signup", ToJson(request)); });
    std::this_thread::sleep_for(std::chrono::milliseconds(30));
    EXPECT_NE(FollowLetter(folder.Path(), "confirm-" + id), "");
    for (std::thread& other : others)
        other.join();
    TestClient visitor(backend.Port(), "the device where she tries her new rights");
    EXPECT_FALSE(visitor.LogIn("ada@example.org", "correct horse").As<ZBPLoginResponse>().user.isAdmin);
}

// He has never been logged in, and the server may tidy up at any moment.
TEST_F(BackendTest, WhoeverHasSignedUpIsStillThereWhenHeReadsHisLetter) {
    CreateAccountRequest request;
    request.email = "bob@example.org";
    request.password = "correct horse";
    request.usernameDisplay = "Bob";
    const std::string id = client.Send("POST", "/users/signup", ToJson(request)).As<User>().id;
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&data] { Housekeeping::Tidy(data); });
    EXPECT_NE(FollowLetter(folder.Path(), "confirm-" + id), "");
    EXPECT_EQ(client.LogIn(request.email, request.password).status, 200);
}

// Letters are passed on by hand. Meanwhile others play on the same computer, and she on others.
TEST_F(BackendTest, WhoeverWaitsForHerLetterKeepsWhatSheHasWhoeverSignsUpWhereSheDid) {
    const std::string anna = client.LogInAsGuest().user.id;
    const auto signUp = [this](const std::string& name, const std::string& address, const std::string& password) {
        return client.Send("POST", "/users/signup",
                           R"({"usernameDisplay":")" + name + R"(","password":")" + password + R"(","email":")" +
                               address + R"(@example.org"})");
    };
    EXPECT_EQ(signUp("Anna", "ana", "class password").As<User>().id, anna);
    EXPECT_EQ(signUp("Anna", "family", "class password").As<User>().id, anna) << "she had mistyped it";
    const std::array<std::string, 3> others[] = {
        {"Ben", "ben", "battery staple"},    {"Ben", "ben", "class password"}, // all have it
        {"Anna", "ben", "battery staple"},                                     // her name stands on the screen
        {"Ben", "family", "battery staple"},                                   // so does her address
        {"Ben", "family", "class password"}, // which is also his, and the password his family's
    };
    for (const auto& [name, address, password] : others)
        EXPECT_EQ(Refused(signUp(name, address, password), 400).message.substr(0, 8), "Somebody");
    EXPECT_EQ(client.LogInAsGuest().user.id, anna);

    const auto logOut = [this] {
        client.Send("GET", "/users/logout");
        client.cookie.clear();
        client.LogInAsGuest();
    };
    logOut();
    EXPECT_EQ(Refused(signUp("Ben", "family", "class password"), 400).message.substr(0, 8), "There is");
    const std::string ben = signUp("Ben", "family", "battery staple").As<User>().id;
    EXPECT_NE(ben, anna);
    for (int i = 0; i < 7; ++i) { // a whole class with the teacher's address
        logOut();
        EXPECT_EQ(signUp("Eva " + std::to_string(i), "family", "the password of " + std::to_string(i)).status, 200);
    }

    client.LogIn("family@example.org", "the password of 0");
    EXPECT_EQ(client
                  .Send("PUT", "/users/changePassword",
                        R"({"password":"the password of 0","newPassword":"a classmate has seen it"})")
                  .status,
              200);

    const auto comesBack = [this](const std::string& password) {
        TestClient elsewhere(backend.Port(), "a computer that she hasn't used before");
        return elsewhere.LogIn("family@example.org", password).As<ZBPLoginResponse>().user.id;
    };
    EXPECT_EQ(comesBack("class password"), anna);
    EXPECT_EQ(comesBack("battery staple"), ben);
    FollowLetter(folder.Path(), "confirm-" + ben, "battery staple");
    EXPECT_EQ(comesBack("class password"), anna) << "though the address is Ben's now";
    EXPECT_EQ(comesBack("battery staple"), ben);
    client.LogIn("family@example.org", "battery staple");
    Refused(
        client.Send("PUT", "/users/changePassword", R"({"password":"battery staple","newPassword":"class password"})"),
        400); // or Anna would be him
    client.LogIn("family@example.org", "class password");
    Refused(
        client.Send("PUT", "/users/changePassword", R"({"password":"class password","newPassword":"battery staple"})"),
        400); // or he would be her
}

// A family with one mailbox and one computer, where somebody comes back a week later.
TEST_F(BackendTest, WhoeverSignsUpAgainWhereHeHasAnAccountIsToldOfIt) {
    const auto signUp = [this](const std::string& name, const std::string& email, const std::string& password) {
        client.Send("GET", "/users/logout");
        client.cookie.clear();
        client.LogInAsGuest();
        return client.Send("POST", "/users/signup",
                           R"({"usernameDisplay":")" + name + R"(","password":")" + password + R"(","email":")" +
                               email + "\"}");
    };
    const std::string ada = signUp("Ada", "family@mail.example", "ada's secret").As<User>().id;
    FollowLetter(folder.Path(), "confirm-" + ada, "ada's secret");
    EXPECT_EQ(signUp("Ben", "famliy@mail.example", "ben's secret").status, 200);

    for (const char* name : {"Ben", " ben "}) { // he had mistyped his password
        const auto again = signUp(name, "famliy@mail.example", "what he means");
        EXPECT_TRUE(Refused(again, 400).message.starts_with("There is an account with this address and name here."));
    }
    EXPECT_EQ(signUp("Eva", "famliy@mail.example", "eva's secret").status, 200) << "there are more children";
}

// Her letter takes some days. Meanwhile her brother has begun an account with the family's address and password.
TEST_F(BackendTest, NobodyMovesToTheAddressOfAnotherWithTheSamePassword) {
    const std::string ada = client.SignUp("ada@example.org", folder.Path());
    client.LogIn("ada@example.org", "correct horse");
    const std::string family = R"({"usernameDisplay":"Ben","password":"correct horse","email":"family@example.org"})";
    EXPECT_EQ(client.Send("PUT", "/users/changeEmail", family).status, 200);
    TestClient bens(backend.Port(), "the computer of her brother.....");
    const std::string ben = bens.LogInAsGuest().user.id;
    EXPECT_EQ(bens.Send("POST", "/users/signup", family).status, 200);
    EXPECT_NE(FollowLetter(folder.Path(), "email-" + ada).find("choose another password"), std::string::npos);
    EXPECT_EQ(bens.LogIn("family@example.org", "correct horse").As<ZBPLoginResponse>().user.id, ben);
    EXPECT_EQ(client.LogIn("ada@example.org", "correct horse").As<ZBPLoginResponse>().user.id, ada);
}

TEST_F(BackendTest, NobodyLearnsWhoseAddressesAreTakenByWantingThem) {
    client.SignUp("ada@example.org", folder.Path());
    client.LogIn("ada@example.org", "correct horse");
    const auto move = [this] {
        return client.Send("PUT", "/users/changeEmail", R"({"password":"correct horse","email":"bob@example.org"})");
    };
    const auto signUp = [this](const std::string& email) {
        TestClient stranger(backend.Port(), "the device of " + email);
        return stranger
            .Send("POST", "/users/signup",
                  R"({"usernameDisplay":"Eve","password":"correct horse","email":")" + email + "\"}")
            .status;
    };
    EXPECT_EQ(move().status, 200);
    for (int i = 0; i < 300; ++i)
        EXPECT_EQ(signUp("ada@example.org"), 400);
    EXPECT_EQ(move().status, 429);
    EXPECT_EQ(signUp("ada@example.org"), 429);
    EXPECT_EQ(signUp("tom@example.org"), 429) << "or he would know that it is free";
    client.MoveTo("127.0.0.9");
    EXPECT_EQ(move().status, 200);
}

// The game was closed before the answer came.
TEST_F(BackendTest, WhoeverHasntHeardThatHisPasswordIsChangedCanAskAgain) {
    client.SignUp("bob@example.org", folder.Path());
    client.LogIn("bob@example.org", "correct horse");
    const auto change = [this](const char* password) {
        return client.Send("PUT", "/users/changePassword",
                           R"({"password":"correct horse","newPassword":")" + std::string(password) + "\"}");
    };
    EXPECT_EQ(change("battery staple").status, 200);
    EXPECT_EQ(change("battery staple").status, 200);
    Refused(change("another staple"), 400);
    EXPECT_EQ(client.LogIn("bob@example.org", "battery staple").status, 200);
}

// She has only logged out, and may be the administrator.
TEST_F(BackendTest, WhoeverWaitsForHerLetterAndLogsOutIsOutAndFindsAllAgain) {
    const std::string anna = client.LogInAsGuest().user.id;
    const auto logOut = [this] {
        EXPECT_EQ(client.Send("GET", "/users/logout").status, 200);
        client.cookie.clear();
        return client.LogInAsGuest().user.id;
    };
    EXPECT_EQ(logOut(), anna) << "a guest has nothing else to come back by";
    const std::string account = R"({"usernameDisplay":"Anna","password":"correct horse","email":"ada@example.org"})";
    EXPECT_EQ(client.Send("POST", "/users/signup", account).status, 200);
    const std::string ben = logOut();
    EXPECT_NE(ben, anna);
    EXPECT_EQ(logOut(), ben);

    EXPECT_EQ(client.Send("POST", "/users/forgotPassword", account).status, 200);
    const std::string password = PasswordOn(FollowLetter(folder.Path(), "password-" + anna));
    EXPECT_EQ(client.LogInAsGuest().user.id, ben);
    EXPECT_EQ(client.LogIn("ada@example.org", password).As<ZBPLoginResponse>().user.id, anna);
}

// At a shared computer whoever was there before may have taken a copy of what the game keeps.
TEST_F(BackendTest, WhoeverLogsOutIsOutOfAllThatWasBegunOnThatDevice) {
    TestClient copy(backend.Port(), client.deviceToken);
    TestClient phone(backend.Port(), "another device of hers, at home");
    copy.LogInAsGuest();
    client.SignUp("bob@example.org", folder.Path());
    for (TestClient* own : {&client, &phone})
        EXPECT_EQ(own->LogIn("bob@example.org", "correct horse").status, 200);
    EXPECT_EQ(copy.Send("GET", "/users").status, 200) << "it may be a second window of the game";
    EXPECT_EQ(client.Send("GET", "/users/logout").status, 200);
    EXPECT_EQ(copy.Send("GET", "/users").status, 401);
    EXPECT_EQ(phone.Send("GET", "/users").status, 200);
}

// It is refused while somebody else with the same address has it.
TEST_F(BackendTest, NobodyGuessesAnothersPasswordByWantingItForHisOwn) {
    client.LogInAsGuest();
    const std::string account = R"({"usernameDisplay":"Bob","password":"burrow No. 0","email":"family@example.org"})";
    EXPECT_EQ(client.Send("POST", "/users/signup", account).status, 200);
    int guesses = 0;
    for (int status = 200; status == 200 && guesses < 50; ++guesses)
        status = client
                     .Send("PUT", "/users/changePassword",
                           R"({"password":"burrow No. )" + std::to_string(guesses) + R"(","newPassword":"burrow No. )" +
                               std::to_string(guesses + 1) + "\"}")
                     .status;
    EXPECT_LT(guesses, 50);
}

// One who has signed up leaves the game open, and somebody else logs in there.
TEST_F(BackendTest, WhoeverLogsInLogsOutWhoeverWasThereBefore) {
    TestClient home(backend.Port(), "the device of the other one, at home");
    home.SignUp("carl@example.org", folder.Path());
    const std::string bob = client.LogInAsGuest().user.id;
    const std::string account = R"({"usernameDisplay":"Bob","password":"correct horse","email":"bob@example.org"})";
    EXPECT_EQ(client.Send("POST", "/users/signup", account).status, 200);
    EXPECT_EQ(client.LogIn("carl@example.org", "correct horse").status, 200);
    client.cookie.clear(); // he has ended the session at home
    EXPECT_NE(client.LogInAsGuest().user.id, bob);
    EXPECT_EQ(client.LogIn("bob@example.org", "correct horse").As<ZBPLoginResponse>().user.id, bob);
}

// Letters are passed on by hand, and he has heard nothing yet.
TEST_F(BackendTest, WhoeverAsksForTheSameAddressAgainCanUseTheLetterThatIsOnItsWay) {
    const std::string id = client.SignUp("bob@example.org", folder.Path());
    client.LogIn("bob@example.org", "correct horse");
    const std::filesystem::path mail = Mailbox::FolderIn(folder.Path());
    const auto ask = [&](const std::string& email, const std::string& keptAs) {
        const std::string json = R"({"password":"correct horse","email":")" + email + "\"}";
        EXPECT_EQ(client.Send("PUT", "/users/changeEmail", json).status, 200);
        std::filesystem::copy_file(mail / ("email-" + id + ".html"), mail / (keptAs + ".html"));
    };
    ask("mistyped@example.org", "mistyped");
    ask("robert@example.org", "passed on");
    ask("robert@example.org", "the next");
    FollowLetter(folder.Path(), "mistyped");
    EXPECT_NE(client.LogIn("mistyped@example.org", "correct horse").status, 200);
    FollowLetter(folder.Path(), "passed on");
    EXPECT_EQ(client.LogIn("robert@example.org", "correct horse").status, 200);
}

// The owner of the address finds letters for accounts that others have begun with it, and whichever she opens, she gets
// her own.
TEST_F(BackendTest, WhoeverSignsUpWithSomebodysAddressGainsNothingWhenItsOwnerOpensTheLetter) {
    TestClient eve(backend.Port(), "the device of somebody who was first");
    TestClient ada(backend.Port(), "the device of the administrator...");
    CreateAccountRequest request;
    request.email = "ada@example.org";
    request.usernameDisplay = "Ada";
    const auto signUp = [&request](TestClient& client, const char* password) {
        request.password = password;
        client.LogInAsGuest();
        return "confirm-" + client.Send("POST", "/users/signup", ToJson(request)).As<User>().id;
    };
    eve.MoveTo("127.0.0.9");
    std::string evesLetter;
    for (const char* password :
         {"red rabbits", "sunny days", "ten carrots", "wide world", "my old cat", "eve's password"}) {
        eve.deviceToken += '.';
        evesLetter = signUp(eve, password);
    }
    std::this_thread::sleep_for(std::chrono::seconds(1)); // who was first is known by the second
    request.password = "sunny days";
    ada.LogInAsGuest();
    Refused(ada.Send("POST", "/users/signup", ToJson(request)), 400); // or both would be one
    signUp(ada, "correct horse");
    const std::string page = FollowLetter(folder.Path(), evesLetter, "correct house");
    EXPECT_NE(page.find("<form"), page.npos) << "she may try again";
    EXPECT_NE(FollowLetter(folder.Path(), evesLetter, "correct horse").find("Welcome!"), page.npos);
    EXPECT_NE(FollowLetter(folder.Path(), evesLetter, "correct horse").find("no longer works"), page.npos);
    FollowLetter(folder.Path(), evesLetter, "eve's password");
    const ZBPLoginResponse login = ada.LogIn("ada@example.org", "correct horse").As<ZBPLoginResponse>();
    EXPECT_TRUE(login.user.isAdmin);
    const User her = eve.LogIn("ada@example.org", "eve's password").As<ZBPLoginResponse>().user;
    EXPECT_NE(her.id, login.user.id);
    EXPECT_TRUE(her.confirmedAt.empty() && !her.isAdmin) << "the address is taken";
}

// Some keyboards send an accent after its letter.
TEST_F(BackendTest, APasswordIsTheSameOnEachKeyboard) {
    CreateAccountRequest request;
    request.email = "linh@example.org";
    request.usernameDisplay = "Linh";
    request.password = "ti\u1ebfng Vi\u1ec7t";
    client.LogInAsGuest();
    EXPECT_EQ(client.Send("POST", "/users/signup", ToJson(request)).status, 200);
    TestClient another(backend.Port(), "the token of his other device");
    EXPECT_EQ(another.LogIn(request.email, "tie\u0302\u0301ng Vie\u0323\u0302t").status, 200);
}

// Whoever finds it in the history of a shared computer learns nothing.
TEST_F(BackendTest, AUsedLinkAnswersOnlyTheSameFormAgain) {
    const std::string id = client.SignUp("bob@example.org", folder.Path());
    client.Send("POST", "/users/forgotPassword", R"({"email":"bob@example.org"})");
    std::string letter;
    ASSERT_FALSE(Files::Read(Mailbox::FolderIn(folder.Path()) / ("password-" + id + ".html"), letter));
    const size_t begin = letter.find("/newPassword/");
    const std::string link = letter.substr(begin, letter.find('"', begin) - begin);
    const auto send = [&](const std::string& form) {
        return PasswordOn(client.Send("POST", link + "?form=" + form).body);
    };
    const std::string password = send("his");
    EXPECT_FALSE(password.empty());
    EXPECT_EQ(send("his"), password) << "the answer may have been lost";
    EXPECT_EQ(send("another's"), "");
    EXPECT_EQ(client.LogIn("bob@example.org", password).status, 200);
}

// Anybody can sign up with her address and ask for letters to it, before she does as well as after.
TEST_F(BackendTest, LettersAnswerTheOneWhoAskedWhateverOthersAskFor) {
    std::string address;
    TestClient ada(backend.Port(), "the device of the address's owner");
    TestClient eve(backend.Port(), "the device of somebody who knows it");
    const auto ask = [&address](TestClient& client, const std::string& call, const std::string& password = {}) {
        CreateAccountRequest request;
        request.email = address;
        request.password = password;
        request.usernameDisplay = "Ada";
        client.cookie.clear(); // the device is enough
        EXPECT_EQ(client.Send("POST", "/users/" + call, ToJson(request)).status, 200) << call;
    };
    const std::filesystem::path mail = Mailbox::FolderIn(folder.Path());
    const auto keepLetter = [this, &mail](const std::string& name) {
        std::filesystem::copy_file(LetterFile(folder.Path(), name), mail / "kept.html",
                                   std::filesystem::copy_options::overwrite_existing);
    };
    enum { AdaSignsUp, AdaAsksAgain, EveSignsUp, EveAsksAgain };
    std::array order = {AdaSignsUp, AdaAsksAgain, EveSignsUp, EveAsksAgain};
    std::string id;
    int round = 0;
    do {
        if (std::ranges::find(order, AdaSignsUp) > std::ranges::find(order, AdaAsksAgain) ||
            std::ranges::find(order, EveSignsUp) > std::ranges::find(order, EveAsksAgain))
            continue;
        SCOPED_TRACE(testing::PrintToString(order));
        address = "ada" + std::to_string(++round) + "@example.com";
        ada.deviceToken = "the device of ada, " + std::to_string(round);
        eve.deviceToken = "the device of eve, " + std::to_string(round);
        id = ada.LogInAsGuest().user.id;
        const std::string eveId = eve.LogInAsGuest().user.id;
        for (const auto step : order) {
            switch (step) {
            case AdaSignsUp:
                ask(ada, "signup", "correct horse");
                keepLetter("confirm-" + id);
                break;
            case AdaAsksAgain:
                ask(ada, "resendConfirmation");
                break;
            case EveSignsUp:
                ask(eve, "signup", "eve's password");
                break;
            case EveAsksAgain:
                ask(eve, "resendConfirmation");
                ask(eve, "forgotPassword");
                break;
            }
        }
        FollowLetter(folder.Path(), round % 2 == 0 ? "kept" : "confirm-" + id);
        EXPECT_EQ(ada.LogIn(address, "correct horse").As<ZBPLoginResponse>().user.id, id);
        EXPECT_EQ(eve.LogIn(address, "eve's password").As<ZBPLoginResponse>().user.id, eveId);
        EXPECT_EQ(eve.LogInAsGuest().user.id, eveId) << "she has lost nothing either";
    } while (std::ranges::next_permutation(order).found);

    ask(ada, "forgotPassword");
    keepLetter("password-" + id);
    for (int i = 0; i < 30; ++i)
        ask(eve, "forgotPassword");
    std::filesystem::remove(mail / ("password-" + id + ".html")); // handed on
    ask(ada, "forgotPassword");
    EXPECT_TRUE(std::filesystem::exists(mail / ("password-" + id + ".html"))) << "however many others have asked for";
    ada.Send("PUT", "/users/changePassword", R"({"password":"correct horse","newPassword":"correct horse"})");
    const std::string password = PasswordOn(FollowLetter(folder.Path(), "kept"));
    EXPECT_EQ(ada.LogIn(address, password).As<ZBPLoginResponse>().user.id, id);
    EXPECT_EQ(PasswordOn(FollowLetter(folder.Path(), "password-" + id)), "") << "one of them is enough";
}

TEST_F(BackendTest, ARequestIdIsGoodForOneCall) {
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
    EXPECT_EQ(client.Send("GET", "/users").status, 200) << "nobody told him that he is gone";
}

TEST_F(BackendTest, ALostAnswerIsStillThereAfterManyOthers) {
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

TEST_F(BackendTest, AnAccountIsDeletedWithItsPasswordAlsoBeforeItIsConfirmed) {
    client.LogInAsGuest();
    const char* account = R"({"usernameDisplay":"Ada","password":"correct horse","email":"ada@example.org"})";
    EXPECT_EQ(client.Send("POST", "/users/signup", account).status, 200);
    Refused(client.Send("POST", "/users/deleteAccount", R"({"password":"wrong horse"})"), 400);
    EXPECT_EQ(client.Send("POST", "/users/deleteAccount", R"({"password":"correct horse"})").status, 200);
}

// It was the right one when he asked.
TEST_F(BackendTest, ALoginWithAPasswordThatIsJustBeingChangedFails) {
    const std::string id = client.SignUp("bob@example.org", folder.Path());
    Database data(folder.Path() / "backend.sqlite");
    Published published(data);
    const Terms texts;
    const Mailbox mailbox(folder.Path(), texts, texts);
    const HostNames names({}, "127.0.0.1");
    TryLimits limits;
    WorkLimits workLimits;
    ShownPages pages;
    const IncomingRequest request;
    bool isIn = false;
    std::latch hasBegun(1);
    std::thread thief([&] {
        const auto logIn = [&] {
            hasBegun.count_down();
            return Passwords::FindOwner({data, published, mailbox, names, limits, workLimits, pages, request, {}, {}},
                                        "bob@example.org", "correct horse");
        };
        EXPECT_THROW(data.Transaction([&] { isIn = logIn() == id; }), Refusal);
    });
    hasBegun.wait(); // then others go on while his password is stretched
    data.Transaction([&data] { data.Run("UPDATE users SET password = 'the new one' WHERE email IS NOT NULL"); });
    thief.join();
    EXPECT_FALSE(isIn);
}

// The connection broke while the password was being stretched, and the game has asked again at once.
TEST_F(BackendTest, WhatIsAskedAgainWhileItIsUnderWayIsDoneOnce) {
    client.SignUp("bob@example.org", folder.Path());
    client.LogIn("bob@example.org", "correct horse");
    constexpr std::array<const char*, 3> Calls[] = {
        {"PUT", "/users/changePassword", R"({"password":"correct horse","newPassword":"battery staple"})"},
        {"POST", "/users/deleteAccount", R"({"password":"battery staple"})"}, // after which nobody is logged in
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

TEST_F(BackendTest, AFileWithNothingInItEndsAtOnce) {
    const std::string allBundles = std::string(BundleFolder::Path) + "Linux/" + std::string(RemoteBundles::SeedFile);
    EXPECT_EQ(client.Send("GET", allBundles).status, 200) << "there are none";
}

// A web page can give its own name the address of this machine.
TEST_F(BackendTest, OnlyItsOwnNamesLeadToTheServer) {
    const auto ask = [this](const char* name) { return client.Send("GET", "/status", "", {{"Host", name}}).status; };
    for (const char* name : {"localhost", "LocalHost:8080", "127.0.0.1:8080", "192.168.1.7", "[::1]:8080", "[fe80::1]"})
        EXPECT_EQ(ask(name), 200) << name;
    for (const char* name : {"evil.example", "evil.example:8080", "127.0.0.1.evil.example", "localhost.evil.example"})
        EXPECT_EQ(ask(name), 421) << name;
}

TEST_F(BackendTest, LettersLeadToWhereEveryReaderReachesTheServerWhateverARequestCallsIt) {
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
        EXPECT_FALSE(Files::Read(LetterFile(another.Path(), "confirm-" + id), letter));
        EXPECT_EQ(letter.find("The game has to be running") != letter.npos, names.empty() && host == "127.0.0.1");
        const size_t begin = letter.find("http");
        std::string address = letter.substr(begin, letter.find("/confirmEmail/", begin) - begin);
        const std::string port = ":" + std::to_string(server.Port());
        return address.ends_with(port) ? address.substr(0, address.size() - port.size()) : address;
    };
    EXPECT_EQ(linkFor({}, "127.0.0.1"), "http://127.0.0.1") << "nobody else gets there";
    EXPECT_EQ(linkFor({}, "0.0.0.0"), OwnMachine::AddressForFriends("http://localhost"));
    EXPECT_EQ(linkFor({"burrow.example"}, "0.0.0.0"), "http://burrow.example");
    EXPECT_EQ(linkFor({"https://Burrow.example/"}, "127.0.0.1"), "https://burrow.example") << "a proxy serves for it";
}

// Who is behind a proxy knows nothing of the port and the machine behind it.
TEST_F(BackendTest, PagesNameTheAddressThatAProxyServesAt) {
    const TemporaryFolder another;
    LocalBackend::Settings settings = In(another);
    settings.data.names = {"https://burrow.example"};
    const LocalBackend server(settings);
    TestClient browser(server.Port());
    const auto show = [&browser](const char* path, const char* host) {
        return browser.Send("GET", path, "", {{"Host", host}}).body;
    };
    for (const char* host : {"burrow.example", "127.0.0.1:8080"}) { // proxies tell either
        EXPECT_NE(show("/join", host).find("<b>./play --server https://burrow.example</b>"), std::string::npos);
        EXPECT_NE(show("/l/CODE", host).find("href=\"warren://play/CODE?server=https://burrow.example\""),
                  std::string::npos);
    }
    EXPECT_EQ(browser.Send("GET", "/status", "", {{"Host", "evil.example"}}).status, 421);
    EXPECT_NE(show("/confirmEmail/x", "evil.example").find("</html>"), std::string::npos) << "a browser shows it";
}

TEST_F(BackendTest, WhoComesThroughAProxyOfThisMachineIsKnownByWhatItSaysLast) {
    int guests = 0;
    const auto comeIn = [&](const std::string& forwardedFor) {
        TestClient guest(backend.Port(), "the token of newcomer " + std::to_string(++guests));
        LoginRequest login;
        login.device.token = guest.deviceToken;
        return guest.Send("POST", "/users/login/v2/guest", ToJson(login), {{"X-Forwarded-For", forwardedFor}}).status;
    };
    const auto waits = [&](const std::string& forwardedFor) { // as newcomers do where very many have come
        const auto begin = std::chrono::steady_clock::now();
        EXPECT_EQ(comeIn(forwardedFor), 200) << "nobody is kept out by others";
        return std::chrono::steady_clock::now() - begin > std::chrono::milliseconds(990);
    };
    struct {
        std::function<std::string(int)> whoComes;
        std::string another;
    } const networks[] = {
        {[](int i) { return "198.51.100." + std::to_string(i % 250) + ", 203.0.113.7"; },
         "203.0.113.8"}, // he sent more
        {[](int i) { return "2001:db8:77:" + std::to_string(i) + "::7"; }, "2001:db8:78:1::7"},
        {[](int i) { return i % 2 == 0 ? "203.0.113.9" : "0::FFFF:CB00:7109"; }, "::ffff:203.0.113.10"},
    };
    for (const auto& [whoComes, another] : networks) {
        int before = 0;
        while (before < 400 && !waits(whoComes(before)))
            ++before;
        EXPECT_GE(before, 300);
        EXPECT_LT(before, 400);
        EXPECT_FALSE(waits(another));
    }
}

// A school has one network, and not only friends in it.
TEST_F(BackendTest, AClassGetsInWhileSomebodyOfItsNetworkGuessesPasswords) {
    client.SignUp("teacher@example.org", folder.Path());
    for (int i = 0; i < 60; ++i) {
        TestClient thief(backend.Port(), "the thief's device number " + std::to_string(i));
        thief.LogIn(i % 2 == 0 ? "teacher@example.org" : "pupil" + std::to_string(i) + "@example.org", "wrong horse");
    }
    for (int i = 0; i < 30; ++i)
        TestClient(backend.Port(), "the school's device number " + std::to_string(i)).LogInAsGuest();
    TestClient pupil(backend.Port(), "one who has an account");
    const std::string id = pupil.SignUp("bob@example.org", folder.Path());
    TestClient schools(backend.Port(), "a device where he never was");
    EXPECT_EQ(schools.LogIn("bob@example.org", "correct horse").As<ZBPLoginResponse>().user.id, id);
}

TEST_F(BackendTest, WhoeverGuessesPasswordsIsSlowedDownButNeverTheOwner) {
    client.SignUp("ada@example.org", folder.Path());
    EXPECT_EQ(client.LogIn("ada@example.org", "correct horse").status, 200);
    int guesses = 0;
    for (int status = 400; status == 400 && guesses < 50; ++guesses) {
        TestClient thief(backend.Port(), "the thief's device number " + std::to_string(guesses));
        thief.MoveTo("127.0.0." + std::to_string(2 + guesses % 3));
        status = thief.LogIn("ada@example.org", "wrong horse").status;
    }
    EXPECT_GT(guesses, 10) << "people mistype";
    EXPECT_LT(guesses, 50);
    client.MoveTo("127.0.0.2");
    EXPECT_EQ(client.LogIn("ada@example.org", "correct horse").status, 200) << "his device is known";
    TestClient visit(backend.Port(), "a friend's device, where he never was");
    visit.MoveTo("127.0.0.5");
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(visit.LogIn("ada@example.org", "corect horse").status, 400) << "also who mistypes it there";
    EXPECT_EQ(visit.LogIn("ada@example.org", "correct horse").status, 200);
}

TEST_F(BackendTest, UnchangedReferenceDataIsNotSentAgain) {
    const auto first = client.Send("GET", "/referenceData/v2");
    ASSERT_FALSE(first.eTag.empty());
    const auto second = client.Send("GET", "/referenceData/v2", "", {{"If-None-Match", first.eTag}});
    EXPECT_EQ(second.status, 304);
    EXPECT_TRUE(second.body.empty());
    client.LogInAsGuest();
    EXPECT_TRUE(client.Send("GET", "/levels/resumeKingdomPlay").eTag.empty()) << "it would be answered from the cache";
}

TEST_F(BackendTest, BodyMustBeSignedByItsDevice) {
    const std::string json = R"({"email":"a@example.org"})";
    const TestClient::Headers forged = {{"Signature", CreateSignature(json, "another device")}};
    Refused(client.Send("POST", "/users/forgotPassword", json, forged), 400);
    EXPECT_EQ(client.Send("POST", "/users/forgotPassword", json).status, 200);
}

} // namespace warren
