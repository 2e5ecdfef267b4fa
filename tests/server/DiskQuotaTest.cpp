#include "ClientFixture.h"

#include "backend/records/LevelEditing.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/ServerStatus.h"
#include "engine/Reproducible.h"

#include <algorithm>
#include <utility>
#include <vector>

// A small disk, and guests who store much on it.
namespace warren {
namespace {

struct DiskQuotaTest : ClientTest {
    static constexpr int64_t Free = 3 << 20; // space for the players' data, in bytes

    DiskQuotaTest() {
        used = Ask("SELECT 1").size;
        Open(used + Free);
        Guest visitor(*this, "127.0.0.1");
        for (const char* realm : {"forest_", "hell_", "snow_"}) {
            for (int number = 1; number <= 5; ++number) {
                const std::string id = realm + std::to_string(number);
                levels.emplace_back(id, visitor.Send("GET", "/levels/" + id).As<Level>().definitionHash);
            }
        }
    }

    void Open(int64_t mostData) {
        LocalBackend::Settings settings = In(folder);
        settings.data.room = (mostData + 2) / 3 * 10; // the setting includes backups and the log
        settings.data.report = [this](std::string_view line) { told += std::string(line) + '\n'; };
        backend = std::make_unique<LocalBackend>(settings);
    }

    int64_t Count(Sql sql, const std::string& id) { return Ask(sql, id).number; }

    struct Found {
        int64_t number = 0;
        int64_t size = 0;
    };

    // Stops the server, and runs the query on its data.
    template<class... Values> Found Ask(Sql sql, const Values&... values) {
        backend.reset();
        Database data(folder.Path() / "backend.sqlite");
        Found found;
        data.Transaction([&] {
            found.size = data.Size();
            Rows rows = data.Select(sql, values...);
            found.number = rows.Next() ? rows.Integer(0) : 0;
        });
        return found;
    }

    struct Guest : TestClient {
        Guest(DiskQuotaTest& test, const std::string& address)
            : TestClient(test.backend->Port(), "the device of guest " + std::to_string(++test.guests)) {
            MoveTo(address);
            id = LogInAsGuest().user.id;
        }
        std::string id;
    };

    // Uses another level each time, because a player's rounds in the same level replace each other.
    int LeaveRound(Guest& guest, size_t size = 60'000) {
        const auto& [level, hash] = levels[rounds++ % levels.size()];
        const std::string visit = R"({"levelDefinitionHash":)" + std::to_string(hash) +
                                  R"(,"replays":[{"jsonReplay":"{\"rest\":\")" + std::string(size, 'x') + R"(\"}"}]})";
        return guest.Send("POST", "/userLevelSessions/level/" + level, visit).status;
    }

    int LeaveLevel(Guest& guest, size_t size = 250'000) {
        Level level;
        level.name = "Large";
        level.gridSize = {15, 15};
        std::string noise(size, ' ');
        std::ranges::generate(noise, [this] { return static_cast<char>('A' + random.Next(26)); });
        level.jsonDefinition = R"({"version":2,"tiles":[],"rest":")" + noise + "\"}";
        return guest.Send("POST", "/levels/v2", ToJson(ModifyLevelRequest{{ToJson(level)}})).status;
    }

    std::string told;
    Random random{1};
    int64_t used = 0;
    std::vector<std::pair<std::string, int32_t>> levels;
    size_t rounds = 0;
    int guests = 0;
};

// The server has three megabytes for the data of all players.
TEST_F(DiskQuotaTest, OldRoundsAreDeletedButLevelsAreKept) {
    Guest ada(*this, "127.0.0.2");
    EXPECT_EQ(LeaveRound(ada), 200);
    EXPECT_EQ(LeaveLevel(ada), 200);
    Guest greedy(*this, "127.0.0.3");
    for (int round = 0; round < 80; ++round)
        EXPECT_EQ(LeaveRound(greedy), 200);
    int built = 0;
    for (int i = 0; i < 3; ++i) {
        Guest builder(*this, "127.0.0.3");
        for (int level = 0; level < 5; ++level)
            built += LeaveLevel(builder) == 200 ? 1 : 0;
    }
    EXPECT_GT(built, 5);
    EXPECT_LT(built, 15) << "a full disk must refuse new levels";
    EXPECT_EQ(LeaveRound(ada, 3000), 200) << "small rounds must still be saved";
    EXPECT_FALSE(Guest(*this, "127.0.0.4").id.empty());
    EXPECT_LE(Ask("SELECT 1").size, used + Free);
    EXPECT_EQ(told.find("three quarters"), told.rfind("three quarters")) << "the warning must be logged only once";
    EXPECT_NE(told.find("three quarters"), told.npos);
    EXPECT_EQ(Count("SELECT count(*) FROM levels WHERE owner = ?", ada.id), 1);
    EXPECT_EQ(Count("SELECT count(*) FROM levels JOIN room ON user = owner WHERE user <> ?", ada.id), built);
    EXPECT_GT(Ask("SELECT count(*) FROM userLevelSessions WHERE user NOT IN (SELECT user FROM room)").number, 0)
        << "shipped rounds must not be deleted";
}

TEST_F(DiskQuotaTest, EachPlayerHasAQuota) {
    constexpr int64_t Share = 16 << 20;
    Open(used + 100 * Free);
    Guest ada(*this, "127.0.0.2");
    EXPECT_EQ(LeaveRound(ada), 200);
    Guest greedy(*this, "127.0.0.2");
    EXPECT_EQ(LeaveLevel(greedy), 200);
    for (int round = 0; round < 40; ++round)
        EXPECT_EQ(LeaveRound(greedy, 900'000), 200);
    EXPECT_LE(Count("SELECT sum(length(json)) FROM userLevelSessions WHERE user = ?", greedy.id), Share);
    EXPECT_GT(Count("SELECT sum(length(json)) FROM userLevelSessions WHERE user = ?", greedy.id), Share / 2);
    EXPECT_EQ(Count("SELECT count(*) FROM levels WHERE owner = ?", greedy.id), 1);
    EXPECT_EQ(Count("SELECT count(*) FROM userLevelSessions WHERE user = ?", ada.id), 1);
}

// A script can fill the disk with thousands of guests.
TEST_F(DiskQuotaTest, OnlyIdleGuestsAreDeleted) {
    constexpr int Crowd = 2000;
    const std::string code = Backend(In(folder).data).CreateGiftCode("hint_5");
    const std::vector<std::pair<std::string, std::string>> calls = {
        {"/levels/v2", R"({"level":{"name":"Mine","gridSize":{"x":5,"y":5},"jsonDefinition":"{}"}})"},
        {"/giftCodes/redeem", R"({"token":")" + code + "\"}"},
        {"/users/signup", R"({"usernameDisplay":"Ada","password":"correct horse","email":"ada@example.org"})"},
    };
    std::string kept;
    for (const auto& [path, body] : calls) {
        Guest guest(*this, "127.0.0.1");
        EXPECT_EQ(guest.Send("POST", path, body).status, 200) << path;
        kept += guest.id + ' ';
    }
    Guest winner(*this, "127.0.0.1");
    const auto play = winner.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
    winner.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"wonAt":"now"})");
    kept += winner.id;
    const std::string idle = Guest(*this, "127.0.0.1").id;
    Ask("SELECT 1");
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("WITH crowd(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM crowd WHERE i < ?) "
                     "INSERT INTO users (id, deviceToken, user, data, appData, memory) "
                     "SELECT 'crowd' || i, 'device' || i, user, data, appData, memory FROM crowd, users WHERE id = ?",
                     Crowd, idle);
            data.Run("INSERT INTO room (user, bytes, cameAt) SELECT id, 3000, 1 FROM users WHERE id LIKE 'crowd%'");
            data.Run("UPDATE room SET cameAt = 1 WHERE instr(?, user)", kept);
            data.Run("UPDATE sessions SET usedAt = 1");
        });
    }
    Open(Ask("SELECT 1").size);
    Guest newcomer(*this, "127.0.0.4");
    EXPECT_EQ(LeaveRound(newcomer), 200);
    EXPECT_EQ(LeaveRound(newcomer), 200);
    EXPECT_LT(Ask("SELECT count(*) FROM users WHERE id LIKE 'crowd%'").number, Crowd);
    EXPECT_EQ(Count("SELECT count(*) FROM users WHERE instr(?, id)", kept), 4);
    EXPECT_EQ(Count("SELECT count(*) FROM userLevelSessions WHERE user = ?", newcomer.id), 2)
        << "idle guests must be deleted before any round";
}

// A game that got no response retries, and must not pay twice.
TEST_F(DiskQuotaTest, ResponsesForRetriesAreStoredEvenOnAFullDisk) {
    Guest ada(*this, "127.0.0.2");
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(LeaveLevel(ada), 200);
    for (int round = 0; round < 30; ++round)
        EXPECT_EQ(LeaveRound(ada), 200);
    const std::string level = R"({"level":{"name":"Mine","gridSize":{"x":5,"y":5},"jsonDefinition":"{}"}})";
    const std::string first = ada.Send("POST", "/levels/v2", level, {{"Request-Id", "one"}}).As<Level>().id;
    EXPECT_FALSE(first.empty());
    EXPECT_EQ(ada.Send("POST", "/levels/v2", level, {{"Request-Id", "one"}}).As<Level>().id, first);
}

} // namespace
} // namespace warren
