#include "ClientFixture.h"

#include "backend/records/LevelEditing.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/ServerStatus.h"
#include "engine/Reproducible.h"
#include "server/Housekeeping.h"
#include "server/Room.h"

#include <algorithm>
#include <utility>
#include <vector>

// A small disk, and guests of several houses who leave much on it.
namespace warren {
namespace {

struct RoomTest : ClientTest {
    static constexpr int64_t Free = 3 << 20; // beside what ships

    RoomTest() {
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
        settings.data.room = (mostData + 2) / 3 * 10; // with copies and a log
        backend = std::make_unique<LocalBackend>(settings);
    }

    int64_t Count(Sql sql, const std::string& id) { return Ask(sql, id).number; }

    struct Found {
        int64_t number = 0;
        int64_t size = 0;
    };

    // While nobody is served.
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
        Guest(RoomTest& test, const std::string& address)
            : TestClient(test.backend->Port(), "the device of guest " + std::to_string(++test.guests)) {
            MoveTo(address);
            id = LogInAsGuest().user.id;
        }
        std::string id;
    };

    // Each in another level: of one they would take each other's place.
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

    // What no player would miss, but none can be without.
    static int LeaveSettings(Guest& guest) {
        std::string keys;
        for (int i = 0; i < 300; ++i)
            keys += (keys.empty() ? "\"" : ",\"") + std::string(90, 'x') + std::to_string(i) + "\":1";
        return guest.Send("PUT", "/userDevices", R"({"settings":{"keys":{)" + keys + "}}}").status;
    }

    Random random{1};
    int64_t used = 0;
    std::vector<std::pair<std::string, int32_t>> levels;
    size_t rounds = 0;
    int guests = 0;
};

// Three megabytes are left for all.
TEST_F(RoomTest, RoundsThatNobodyMissesMakeWayAndLevelsStay) {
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
    EXPECT_LT(built, 15) << "nobody loses one for another";
    EXPECT_EQ(LeaveRound(ada, 3000), 200) << "she plays on";
    EXPECT_FALSE(Guest(*this, "127.0.0.4").id.empty());
    EXPECT_LE(Ask("SELECT 1").size, used + Free);
    EXPECT_EQ(Count("SELECT count(*) FROM levels WHERE owner = ?", ada.id), 1);
    EXPECT_EQ(Count("SELECT count(*) FROM levels JOIN room ON user = owner WHERE user <> ?", ada.id), built);
    EXPECT_GT(Ask("SELECT count(*) FROM userLevelSessions WHERE user NOT IN (SELECT user FROM room)").number, 0)
        << "those that came with the program";
}

TEST_F(RoomTest, NobodyLeavesMoreThanHisShare) {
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

TEST_F(RoomTest, OnlyGuestsWhoCameOnceGoWhenItIsFull) {
    Guest passerBy(*this, "127.0.0.2");
    Guest regular(*this, "127.0.0.2");
    Guest player(*this, "127.0.0.2"); // whose device says nothing of him any more
    Guest account(*this, "127.0.0.2");
    account.SignUp("ada@example.org", folder.Path());
    for (Guest* each : {&passerBy, &regular, &player, &account})
        EXPECT_EQ(LeaveLevel(*each), 200);
    EXPECT_EQ(player.Send("GET", "/levels/forest_1/kingdomPlay").status, 200);
    Ask("UPDATE room SET cameAt = unixepoch() - 99 * 86400");
    Ask("UPDATE sessions SET usedAt = unixepoch() - 99 * 86400 WHERE user <> ?", regular.id);
    Ask("UPDATE sessions SET usedAt = unixepoch() - 60 * 86400 WHERE user = ?", regular.id);
    Ask("UPDATE userLevelData SET openedAt = unixepoch() - 50 * 86400 WHERE user = ?", player.id);
    const auto count = [&] {
        return Ask("SELECT count(*) FROM users WHERE id IN (?, ?, ?, ?)", passerBy.id, regular.id, player.id,
                   account.id)
            .number;
    };
    for (const int64_t most : {10 * Free, int64_t{1}}) {
        Ask("SELECT 1");
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] { Room::RemovePassersBy(data, used + most); });
        EXPECT_EQ(count(), most > 1 ? 4 : 3);
    }
    EXPECT_EQ(Count("SELECT count(*) FROM users WHERE id = ?", passerBy.id), 0);
}

// Nothing is lost with those who only came.
TEST_F(RoomTest, ACrowdOfIdleGuestsMakesWayBeforeAnythingElse) {
    constexpr int Crowd = 2000;
    Guest ada(*this, "127.0.0.3");
    EXPECT_EQ(LeaveRound(ada), 200);
    Ask("SELECT 1");
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("WITH crowd(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM crowd WHERE i < ?) "
                     "INSERT INTO users (id, deviceToken, user, data, appData, memory) "
                     "SELECT 'crowd' || i, 'device' || i, user, data, appData, memory FROM crowd, users WHERE id = ?",
                     Crowd, ada.id);
            data.Run("INSERT INTO sessions (id, user, usedAt) "
                     "SELECT 'of ' || id, id, unixepoch() - 6000 FROM users WHERE id LIKE 'crowd%'");
            data.Run("INSERT INTO room (user, house, bytes, cameAt) "
                     "SELECT id, 'house', 3000, unixepoch() - 6000 FROM users WHERE id LIKE 'crowd%'");
        });
    }
    Open(Ask("SELECT 1").size);
    Guest newcomer(*this, "127.0.0.4");
    EXPECT_EQ(LeaveRound(newcomer), 200);
    EXPECT_LT(Ask("SELECT count(*) FROM users WHERE id LIKE 'crowd%'").number, Crowd);
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions JOIN room USING (user)").number, 2);
}

// A game that got no answer asks again, and would pay twice.
TEST_F(RoomTest, AnswersAreKeptForRepeatsHoweverFullItIs) {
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

// However long they stay away.
TEST_F(RoomTest, GuestsOfWhomAnythingWouldBeLostStay) {
    const std::string code = Backend(In(folder).data).CreateGiftCode("hint_5");
    const std::string level = ToJson(Guest(*this, "127.0.0.1").Send("GET", "/levels/half_baked").As<Level>());
    const std::vector<std::pair<std::string, std::string>> kept = {
        {"/levels/v2", ToJson(ModifyLevelRequest{{level}})},
        {"/giftCodes/redeem", R"({"token":")" + code + "\"}"},
        {"/users/signup", R"({"usernameDisplay":"Ada","password":"correct horse","email":"ada@example.org"})"},
    };
    std::vector<std::string> ids;
    for (const auto& [path, body] : kept) {
        Guest guest(*this, "127.0.0.1");
        EXPECT_EQ(guest.Send("POST", path, body).status, 200) << path;
        ids.push_back(guest.id);
    }
    Ask("UPDATE sessions SET usedAt = 0");
    Ask("UPDATE room SET cameAt = 0");
    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&data] { Housekeeping::Tidy(data); });
    for (size_t i = 0; i < kept.size(); ++i)
        EXPECT_EQ(Ask("SELECT count(*) FROM users WHERE id = ?", ids[i]).number, 1) << kept[i].first;
}

} // namespace
} // namespace warren
