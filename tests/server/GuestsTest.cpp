/*
 * Talks HTTP to a running backend as a guest and checks what it answers and, in some tests, what
 * it leaves in its database. The client raw is already logged in as a guest when a test body
 * starts, and additional clients with device names of their own stand for other people. Requests
 * are hand-written JSON where a field must be odd, and serialized records where they must be
 * valid. Several tests open backend.sqlite beside the backend, to read what it has stored or to
 * make sessions look older.
 */
#include "ClientFixture.h"

#include "backend/records/BugReport.h"
#include "backend/records/LevelEditing.h"
#include "backend/records/PlayLevel.h"
#include "engine/Files.h"
#include "engine/Reproducible.h"
#include "server/RawClient.h"

#include <algorithm>
#include <thread>

// A malicious guest must not harm other players.
namespace warren {
namespace {

struct GuestsTest : ClientTest {
    // Members of the base class are ready before this one, so raw can log in here. Each test
    // therefore starts with a fresh guest whose id it knows.
    std::string id = raw.LogInAsGuest().user.id;
};

// Sends long texts in many different fields, and as keys of maps.
TEST_F(GuestsTest, LongTextsAreRefused) {
    // One repeated letter makes every piece of the text look alike, so the search at the end finds
    // it wherever a piece begins.
    const std::string word(50'000, 'z');
    const std::string session = raw.LogInAsGuest().userAppSession;
    // The record of a level exists only once it has been played, and one case below needs its id
    // in the path.
    const auto play = raw.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
    // Left open on purpose: the cases that use it append one more field of the device and then the
    // closing braces.
    const std::string token = R"({"device":{"token":"0123456789abcdef0123456789abcdef",)";
    struct Case {
        const char* verb;
        std::string path;
        std::string json; // * stands for the long text
    };
    const Case cases[] = {
        {"PUT", "/userData", R"({"notificationsEnabledByType":{"*":true}})"},
        {"PUT", "/userAppData", R"({"createAccountModalDisplayedAt":"*"})"},
        {"PUT", "/userDevices", R"({"idfa":"*"})"},
        {"PUT", "/users", R"({"language":"*"})"},
        {"POST", "/users/login/v2/guest", token + R"("model":"*"}})"},
        {"POST", "/users/login/v2/guest", token + R"("settings":{"keys":{"*":1}}}})"},
        {"POST", "/users/signup", R"({"usernameDisplay":"Ada","password":"correct horse","email":"*@example.org"})"},
        {"POST", "/bugReports/levelCrash", R"({"levelId":"*"})"},
        {"POST", "/bugReports/v3", R"({"bugReport":{"sceneName":"*"}})"},
        {"POST", "/bugReports/v3", R"({"bugReport":{"logEntries":[{"message":"*"}]}})"},
        {"PUT", "/userAppSessions/" + session, R"({"timeBySceneName":{"*":1}})"},
        {"PUT", "/userAppSessions/" + session, R"({"events":[{"label":"*"}]})"},
        {"PUT", "/userAppSessions/" + session, R"({"events":[{"data":{"name":"*"}}]})"},
        {"POST", "/userLevelSessions/level/forest_1", R"({"questAmountById":{"*":1}})"},
        {"PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"wonAt":"*"})"},
        {"POST", "/levels/v2", R"({"level":{"name":"*"}})"},
        {"POST", "/levels/v2", R"({"level":{"validation":{"groundIds":["*"]}}})"},
    };
    // The binding copies each case, so the json can be changed although the table is const.
    for (auto [verb, path, json] : cases) {
        json.replace(json.find('*'), 1, word);
        EXPECT_EQ(raw.Send(verb, path, json).status, 400) << path << " " << json.substr(0, 50);
    }
    // SQLite may still hold recent writes in the write-ahead log, so both files are searched. It
    // also splits long values over pages, so the search is for 3000 letters, which fit into one
    // page of the usual 4096 bytes, and not for all 50,000.
    for (const char* ending : {"", "-wal"}) {
        std::string bytes;
        ASSERT_FALSE(Files::Read(folder.Path() / ("backend.sqlite" + std::string(ending)), bytes));
        EXPECT_EQ(bytes.find(word.substr(0, 3000)), bytes.npos);
    }
}

// The fixed seed gives the same text for the same size in every run. Plain capital letters need no
// escapes in JSON, so the size stays the same when the text is sent.
std::string Noise(size_t size) {
    Random random(1);
    std::string noise(size, ' ');
    std::ranges::generate(noise, [&random] { return static_cast<char>('A' + random.Next(26)); });
    return noise;
}

std::string LargeReport() {
    BugReportRequest request;
    request.bugReport.attachments = {{"picture.png", "image/png", Noise(9'900'000)}};
    return ToJson(request);
}

TEST_F(GuestsTest, TheLargestValidReportsAndLevelsAreAccepted) {
    // All twelve reports are answered with 200, yet just ten rows remain. The large report below
    // is accepted too and leaves the count at ten, so a full table must not lead to a refusal.
    for (int i = 0; i < 12; ++i)
        EXPECT_EQ(raw.Send("POST", "/bugReports/levelCrash", R"({"levelId":"forest_1"})").status, 200);
    // Opens the database anew for each count, so it sees what the backend has committed by then.
    const auto count = [this] {
        Database data(folder.Path() / "backend.sqlite");
        int64_t reports = 0;
        data.Transaction([&] {
            Rows rows = data.Select("SELECT count(*) FROM bugReports");
            reports = rows.Next() ? rows.Integer(0) : 0;
        });
        return reports;
    };
    EXPECT_EQ(count(), 10);
    EXPECT_EQ(raw.Send("POST", "/bugReports/v3", LargeReport()).status, 200);
    EXPECT_EQ(count(), 10);
    Level level;
    level.name = "Large";
    level.gridSize = {15, 15};
    level.jsonDefinition = R"({"version":2,"tiles":[],"rest":")" + Noise(250'000) + "\"}";
    level.validation.emplace().replay.emplace().jsonReplay = R"({"randomSeed":1,"rest":")" + Noise(500'000) + "\"}";
    const auto stored = raw.Send("POST", "/levels/v2", ToJson(ModifyLevelRequest{{ToJson(level)}}));
    EXPECT_EQ(stored.status, 200);

    // A hundred ids of 1000 letters add 100,000 characters, fewer than the 500,000 of the replay
    // accepted above. The rest of the level stays as it was stored.
    level.validation->groundIds.assign(100, Noise(1000));
    const std::string path = "/levels/" + stored.As<Level>().id;
    EXPECT_EQ(raw.Send("PUT", path, ToJson(ModifyLevelRequest{{ToJson(level)}})).status, 400)
        << "overlong ground ids must be refused even if the round is unchanged";
    // Empty ids can't be too long, so here their number alone must lead to the refusal.
    level.validation->groundIds.assign(40'000, "");
    EXPECT_EQ(raw.Send("PUT", path, ToJson(ModifyLevelRequest{{ToJson(level)}})).status, 400)
        << "too many ground ids must be refused";
}

// A client that announces a large body but sends nothing must not block other uploads.
TEST_F(GuestsTest, AStalledUploadDoesntBlockOthers) {
    // The head is complete and carries the token of a logged in device, so the backend has reason
    // to wait for the 9,000,000 bytes, which never come.
    RawClient silent(backend->Port());
    silent.Send("POST /bugReports/v3 HTTP/1.1\r\nHost: localhost\r\nDevice-Token: " + raw.deviceToken +
                "\r\nContent-Length: 9000000\r\n\r\n");
    // Gives the backend time to begin with the silent request, as otherwise the honest one might
    // simply be first.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    TestClient honest(backend->Port(), "the device of somebody with a real report");
    honest.LogInAsGuest();
    EXPECT_EQ(honest.Send("POST", "/bugReports/v3", LargeReport()).status, 200);
    EXPECT_NE(silent.ReadAll().find(" 429 "), std::string::npos) << "the client must be told to try again later";
}

TEST_F(GuestsTest, ManyLoginsOnOneDeviceKeepTheOtherDevicesLoggedIn) {
    raw.SignUp("ada@example.org", folder.Path());
    TestClient phone(backend->Port(), "her phone, which logs in all day");
    for (TestClient* device : {&raw, &phone})
        ASSERT_EQ(device->LogIn("ada@example.org", "correct horse").status, 200);
    // Makes both sessions older, so that the 25 logins that follow are all more recent than the
    // session of raw. If the backend dropped the oldest sessions of the account regardless of the
    // device, raw would be logged out.
    Database(folder.Path() / "backend.sqlite").Run("UPDATE sessions SET usedAt = usedAt - 60");
    for (int i = 0; i < 25; ++i)
        phone.LogIn("ada@example.org", "correct horse");
    for (TestClient* device : {&raw, &phone})
        EXPECT_EQ(device->Send("GET", "/users").status, 200) << device->deviceToken;
}

TEST_F(GuestsTest, DeletedAccountsSoonDisappearFromTheBackup) {
    const std::filesystem::path copy = folder.Path() / "backend.sqlite.copy";
    // Looks into a copy of the backup, so that opening it as a database neither locks nor changes
    // the file that the backend writes.
    const auto isInCopy = [&] {
        const std::filesystem::path looked = folder.Path() / "looked at";
        std::filesystem::copy_file(copy, looked, std::filesystem::copy_options::overwrite_existing);
        Database data(looked);
        bool isThere = false;
        data.Transaction([&] { isThere = data.Select("SELECT 1 FROM users WHERE id = ?", id).Next(); });
        return isThere;
    };
    // The backup must contain the guest once the backend has stopped. Without this check the test
    // would also pass if the guest had never been in it.
    backend.reset();
    ASSERT_TRUE(isInCopy());
    backend = std::make_unique<LocalBackend>(In(folder));
    TestClient client(backend->Port());
    // A guest has no password, so a wrong one is refused and the empty one is accepted. The
    // refusal must be tried first, because the account is gone afterwards.
    EXPECT_EQ(client.Send("POST", "/users/deleteAccount", R"({"password":"his sister's"})").status, 400);
    EXPECT_EQ(client.Send("POST", "/users/deleteAccount", R"({"password":""})").status, 200);
    // The backup is renewed some time after the deletion, so the test polls it and gives up after
    // 20 seconds. The last check then fails if the guest is still there.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (isInCopy() && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(isInCopy());
}

TEST_F(GuestsTest, AProfileShowsNoPrivateData) {
    TestClient other(backend->Port(), "the device of somebody who is curious");
    other.LogInAsGuest();
    const auto profile = other.Send("GET", "/userData/v2/profile/" + id).As<GetProfileResponse>();
    EXPECT_EQ(profile.user.id, id);
    // Compares the whole text, so any further field in the public data makes the test fail.
    EXPECT_EQ(profile.userAppData.text, R"({"publishedLevelsCount":0})");
}

TEST_F(GuestsTest, InvisibleNamesAreRefused) {
    for (const char* name : {"", " ", "\u200d", "\u200b\u2060\u3000", "\u3164", "\u2800"})
        EXPECT_EQ(raw.Send("PUT", "/users", R"({"usernameDisplay":")" + std::string(name) + "\"}").status, 400) << name;
    // The last name joins two emoji with U+200D, which is refused above when it stands alone. So a
    // name can't be refused just because it contains an invisible character.
    for (const char* name : {"Ada", "もちうさ", "❤️", "👩‍🚀"})
        EXPECT_EQ(raw.Send("PUT", "/users", R"({"usernameDisplay":")" + std::string(name) + "\"}").status, 200) << name;
}

// Anyone who guesses the password could take over an account whose address isn't confirmed yet.
TEST_F(GuestsTest, EasyPasswordsAreRefused) {
    // Refused attempts create no account, so the same address can be used for each password. The
    // last two passwords of the list are made from this address and name.
    const auto signUp = [&](const std::string& password) {
        return raw.Send("POST", "/users/signup",
                        R"({"email":"lovelace@example.org","usernameDisplay":"Ada Byron","password":")" + password +
                            "\"}");
    };
    for (const char* password :
         {"24121998", "aaaaaaaa1", "Sunshine_1", "p@ssw0rd!", "1qaz2wsx", "ПАРОЛЬ12", "lovelace1815", "ada-byron"})
        EXPECT_EQ(signUp(password).status, 400) << password;
    EXPECT_EQ(signUp("Sunshine in Kent").status, 200);
}

// Children may enter their address or password as their name.
TEST_F(GuestsTest, NamesCantBeAnAddressOrThePassword) {
    // Each refusal must also give the reason, so that a 400 for something else, such as an easy
    // password, doesn't pass unnoticed.
    const auto send = [this](const char* verb, const char* path, const std::string& json) {
        const TestClient::Answer response = raw.Send(verb, path, json);
        if (response.status != 200)
            EXPECT_NE(response.body.find("Everybody sees your name."), response.body.npos) << response.body;
        return response.status;
    };
    const auto signUp = [&](const std::string& name) {
        return send("POST", "/users/signup",
                    R"({"email":"ada@example.org","password":"old dragon 14","usernameDisplay":")" + name + "\"}");
    };
    const auto rename = [&](const std::string& name) {
        return send("PUT", "/users", R"({"usernameDisplay":")" + name + "\"}");
    };
    // Differences in case and spaces around the name must not get it accepted.
    for (const char* name : {"ada@example.org", " Ada@Example.org", "old dragon 14", "Old dragon 14 "})
        EXPECT_EQ(signUp(name), 400) << name;
    // No sign-up has succeeded yet, so raw is still a guest without an address, and the name must
    // be refused all the same.
    EXPECT_EQ(rename("ada@example.org"), 400);
    EXPECT_EQ(signUp("Ada 2014"), 200);
    // The name is allowed as long as it isn't the password. That is why the next request, which
    // would make it the password, must be refused.
    EXPECT_EQ(rename("old dragon 15"), 200);
    EXPECT_EQ(send("PUT", "/users/changePassword", R"({"password":"old dragon 14","newPassword":"old dragon 15"})"),
              400);
    // A change that doesn't contain a name must still go through.
    EXPECT_EQ(raw.Send("PUT", "/users", R"({"language":"de"})").status, 200);
}

} // namespace
} // namespace warren
