#include "ClientFixture.h"

#include "backend/records/LevelEditing.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/ServerStatus.h"
#include "engine/Reproducible.h"
#include "server/Housekeeping.h"

#include <algorithm>
#include <list>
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

    void TearDown() override {
        EXPECT_EQ(Ask("SELECT count(*) FROM roomByHouse sum WHERE bytes != "
                      "(SELECT total(bytes) FROM room WHERE house = sum.house)")
                      .number,
                  0);
    }

    void Open(int64_t mostData) {
        LocalBackend::Settings settings = In(folder);
        settings.data.room = (mostData + 2) / 3 * 10; // with copies and a log
        backend = std::make_unique<LocalBackend>(settings);
    }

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

TEST_F(RoomTest, OnlyWhoeverTakesMostMakesWay) {
    Guest ada(*this, "127.0.0.3");
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(LeaveRound(ada), 200);
    EXPECT_EQ(LeaveLevel(ada), 200);
    Guest neighbour(*this, "127.0.0.2");
    EXPECT_EQ(LeaveRound(neighbour), 200);

    int refused = 0;
    for (int i = 0; i < 4; ++i) {
        Guest greedy(*this, "127.0.0.2");
        for (int round = 0; round < 20; ++round)
            EXPECT_EQ(LeaveRound(greedy), 200) << "his own oldest, or that of his others, is gone";
        for (int level = 0; level < 5; ++level)
            refused += LeaveLevel(greedy) == ServerStatus::FullDisk ? 1 : 0;
    }
    EXPECT_GT(refused, 0) << "nobody loses a level of his own by another one";

    EXPECT_LE(Ask("SELECT 1").size, used + Free);
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions WHERE user = ?", ada.id).number, 5);
    EXPECT_EQ(Ask("SELECT count(*) FROM levels WHERE owner = ?", ada.id).number, 1);
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions WHERE user = ?", neighbour.id).number, 1);

    for (const char* ending : {"", "-wal", ".link"}) // all is put into a new file
        std::filesystem::remove(folder.Path() / ("backend.sqlite" + std::string(ending)));
    backend = std::make_unique<LocalBackend>(In(folder));
    EXPECT_GT(Ask("SELECT total(bytes) FROM room").number, Free / 2);
}

TEST_F(RoomTest, WhereNothingOfTheLargestMayGoItIsTheNextOnesTurn) {
    Open(used + 2 * Free);
    Guest author(*this, "127.0.0.2");
    author.SignUp("author@example.org", folder.Path());
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(LeaveLevel(author), 200);
    Guest other(*this, "127.0.0.3");
    for (int i = 0; i < 90; ++i)
        EXPECT_EQ(LeaveRound(other), 200);
    EXPECT_EQ(Ask("SELECT count(*) FROM levels WHERE owner = ?", author.id).number, 5);
    EXPECT_GT(Ask("SELECT count(*) FROM userLevelSessions WHERE user = ?", other.id).number, 20);
}

TEST_F(RoomTest, RoundsThatNobodyMissesGoBeforeAnybodysLevels) {
    Guest author(*this, "127.0.0.2");
    EXPECT_EQ(LeaveLevel(author), 200);
    for (int house = 3; house < 23; ++house) { // each takes less than the author
        Guest visitor(*this, "127.0.0." + std::to_string(house));
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(LeaveRound(visitor), 200);
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM levels WHERE owner = ?", author.id).number, 1);
    EXPECT_LT(Ask("SELECT count(*) FROM userLevelSessions WHERE user IN (SELECT user FROM room)").number, 20 * 3);
}

// Each of them less than a tenth of all.
TEST_F(RoomTest, WhoeverLeavesLittleKeepsItWhileTenHousesFillTheRoomWithLevels) {
    constexpr int Houses = 10;
    constexpr int Turns = 4;
    Open(used + 2 * Free);
    Guest ada(*this, "127.0.0.2");
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(LeaveRound(ada, 3000), 200);
    constexpr int Pupils = 30; // who take more together than any of the ten
    for (int pupil = 0; pupil < Pupils; ++pupil) {
        Guest each(*this, "127.0.0.20");
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(LeaveRound(each, 12'000), 200);
    }
    for (int turn = 0; turn < Turns; ++turn) {
        for (int house = 3; house < 3 + Houses; ++house) {
            Guest taker(*this, "127.0.0." + std::to_string(house));
            LeaveLevel(taker);
        }
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions WHERE user = ?", ada.id).number, 3);
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions JOIN room USING (user)").number, 3 + 3 * Pupils);
    EXPECT_LT(Ask("SELECT count(*) FROM levels WHERE published IS NULL").number, Houses * Turns);
}

// They leave as much as a pupil each, and the school has most of all.
TEST_F(RoomTest, ASchoolKeepsItsLevelsWhileStrangersBringOneEach) {
    constexpr int Pupils = 20;
    for (int pupil = 0; pupil < Pupils; ++pupil) {
        Guest each(*this, "127.0.0.2");
        EXPECT_EQ(LeaveLevel(each, 40'000), 200);
    }
    const int64_t last = Ask("SELECT max(rowid) FROM levels").number;
    const auto countOfSchool = [&] {
        return Ask("SELECT count(*) FROM levels WHERE owner IN (SELECT user FROM room) AND rowid <= ?", last).number;
    };
    ASSERT_EQ(countOfSchool(), Pupils);
    Open(used + Free);
    for (int turn = 0; turn < 9; ++turn) {
        for (int house = 3; house < 13; ++house) {
            Guest stranger(*this, "127.0.0." + std::to_string(house));
            LeaveLevel(stranger, 30'000);
        }
    }
    EXPECT_GE(countOfSchool(), Pupils - 1);
}

TEST_F(RoomTest, GuestsOfWhomNothingElseCanGoMakeWayThemselves) {
    Guest ada(*this, "127.0.0.2");
    EXPECT_EQ(LeaveRound(ada, 3000), 200);
    EXPECT_EQ(LeaveLevel(ada, 3000), 200);
    Guest regular(*this, "127.0.0.3"); // in a house of theirs
    EXPECT_EQ(LeaveSettings(regular), 200);
    EXPECT_EQ(regular.Send("POST", "/userFollows/follow/" + ada.id).status, 200);
    Ask("UPDATE room SET cameAt = cameAt - 100000 WHERE user = ?", regular.id);
    Open(Ask("SELECT 1").size + Free / 3);
    Database data(folder.Path() / "backend.sqlite");
    for (int turn = 0; turn < 8; ++turn) {
        for (int house = 3; house < 13; ++house) {
            Guest taker(*this, "127.0.0." + std::to_string(house));
            LeaveSettings(taker);
            if (turn < 4) // like whoever signs up as a stranger
                data.Transaction([&] { data.Run("DELETE FROM sessions WHERE user = ?", taker.id); });
        }
    }
    for (int house = 13; house < 23; ++house) {
        Guest newcomer(*this, "127.0.0." + std::to_string(house));
        EXPECT_EQ(LeaveLevel(newcomer, 3000), 200);
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions WHERE user = ?", ada.id).number, 1);
    EXPECT_EQ(Ask("SELECT count(*) FROM levels WHERE owner = ?", ada.id).number, 1);
    EXPECT_EQ(Ask("SELECT count(*) FROM users WHERE id = ?", regular.id).number, 1);
}

// A script can have any number of guests come back once.
TEST_F(RoomTest, GuestsWhoStayAwayForLongerThanTheyWereHereMakeWay) {
    constexpr int Crowd = 12;
    const Guest ada(*this, "127.0.0.2");
    std::list<Guest> guestsOfCrowd;
    for (int i = 0; i < Crowd; ++i) {
        Guest& guest = guestsOfCrowd.emplace_back(*this, "127.0.0.3");
        EXPECT_EQ(LeaveSettings(guest), 200);
        EXPECT_EQ(guest.Send("POST", "/userFollows/follow/" + ada.id).status, 200);
    }
    const Guest& regular = guestsOfCrowd.front();
    Ask("UPDATE room SET lasting = bytes, bytes = 0, cameAt = unixepoch() - 5 * 86400"); // it was their turn already
    Ask("UPDATE sessions SET usedAt = unixepoch() - 3 * 86400 WHERE user <> ?", regular.id);
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&data] { Housekeeping::Tidy(data); });
    }
    Open(Ask("SELECT 1").size);
    for (int house = 10; house < 40; ++house) {
        Guest newcomer(*this, "127.0.0." + std::to_string(house));
        LeaveLevel(newcomer, 3000);
    }
    EXPECT_LT(Ask("SELECT count(*) FROM room WHERE house = (SELECT house FROM room WHERE user = ?)", regular.id).number,
              Crowd);
    EXPECT_EQ(Ask("SELECT count(*) FROM users WHERE id = ?", regular.id).number, 1);
}

// They build as much as they may, and she has built more than most.
TEST_F(RoomTest, WhoeverHasBuiltMuchPlaysOnInAFullRoom) {
    Guest ada(*this, "127.0.0.2");
    ada.SignUp("ada@example.org", folder.Path());
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(LeaveLevel(ada, 60'000), 200);
    std::list<Guest> others;
    for (int i = 0; i < 45; ++i) {
        Guest& other = others.emplace_back(*this, "127.0.1." + std::to_string(i));
        other.SignUp("other" + std::to_string(i) + "@example.org", folder.Path());
        LeaveLevel(other, i < 15 ? 150'000 : 20'000);
    }
    EXPECT_EQ(LeaveSettings(ada), 200);
}

// Nothing of theirs is removed: they may be honest.
TEST_F(RoomTest, AccountsWithLevelsFillTheRoomAndOthersStillComeAndBuild) {
    Open(used + 2 * Free);
    Guest ada(*this, "127.0.0.2");
    EXPECT_EQ(LeaveLevel(ada, 3000), 200);
    constexpr int Accounts = 8;
    constexpr int Slots = 5;
    std::list<Guest> takers;
    for (int i = 0; i < Accounts; ++i)
        takers.emplace_back(*this, "127.0.0.3").SignUp("me+" + std::to_string(i) + "@example.org", folder.Path());
    int left = 0;
    for (const size_t size : {250'000, 250'000, 250'000, 250'000, 60'000, 15'000, 3000, 100}) { // these fill the gaps
        for (Guest& taker : takers)
            left += LeaveLevel(taker, size) == 200 ? 1 : 0;
    }
    EXPECT_LT(left, Accounts * Slots);
    EXPECT_EQ(LeaveSettings(takers.front()), 200) << "they play on";
    for (int i = 0; i < 20; ++i) {
        Guest newcomer(*this, "127.0.0." + std::to_string(3 + i % 2));
        EXPECT_EQ(LeaveRound(newcomer, 3000), 200);
        EXPECT_EQ(LeaveLevel(newcomer, 3000), 200);
    }
    EXPECT_EQ(ada.Send("GET", "/users").status, 200);
    EXPECT_EQ(LeaveLevel(ada, 3000), 200);
    EXPECT_EQ(Ask("SELECT count(*) FROM levels WHERE owner = ?", ada.id).number, 2);
    EXPECT_EQ(Ask("SELECT count(*) FROM levels JOIN users ON users.id = owner WHERE email IS NOT NULL").number, left);
}

TEST_F(RoomTest, AccountsThatStrangersBeginMakeWayForNewcomers) {
    Guest ada(*this, "127.0.0.2");
    EXPECT_EQ(LeaveLevel(ada, 3000), 200);
    constexpr int Many = 80;
    Open(Ask("SELECT 1").size + 200'000);
    for (int i = 0; i < Many; ++i) {
        TestClient stranger(backend->Port(), "the device of stranger " + std::to_string(i));
        stranger.MoveTo("127.0.0." + std::to_string(3 + i % 3));
        stranger.Send("POST", "/users/signup",
                      R"({"usernameDisplay":"Eve","password":"correct horse","email":"eve)" + std::to_string(i) +
                          R"(@example.org"})");
    }
    EXPECT_FALSE(Guest(*this, "127.0.0.9").id.empty());
    EXPECT_EQ(Ask("SELECT count(*) FROM levels WHERE owner = ?", ada.id).number, 1);
    EXPECT_LT(Ask("SELECT count(*) FROM letters").number, Many);
}

// Nothing is lost with those who only came.
TEST_F(RoomTest, ACrowdOfIdleGuestsMakesWayForWhoeverComesAndCostsNobodyAnything) {
    Guest ada(*this, "127.0.0.3");
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(LeaveRound(ada), 200);
    const std::string pupil = Guest(*this, "127.0.0.5").id; // is in his first level when the lesson ends
    const int64_t rounds = Ask("SELECT count(*) FROM userLevelSessions").number;
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("WITH crowd(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM crowd WHERE i < 4000) "
                     "INSERT INTO users (id, deviceToken, user, data, appData, memory) "
                     "SELECT 'crowd' || i, 'device' || i, user, data, appData, memory FROM crowd, users WHERE id = ?",
                     ada.id);
            data.Run("INSERT INTO sessions (id, user, usedAt) "
                     "SELECT 'of ' || id, id, unixepoch() - 6000 FROM users WHERE id LIKE 'crowd%'");
            data.Run("INSERT INTO room (user, house, bytes, cameAt) "
                     "SELECT id, 'house', 3000, unixepoch() - 6000 FROM users WHERE id LIKE 'crowd%'");
            data.Run("UPDATE sessions SET usedAt = unixepoch() - 5000 WHERE user = ?", pupil);
        });
    }
    Open(used + Free);
    for (int i = 0; i < 20; ++i) {
        Guest newcomer(*this, "127.0.0.4");
        EXPECT_EQ(LeaveRound(newcomer), 200);
    }
    EXPECT_LT(Ask("SELECT count(*) FROM users WHERE id LIKE 'crowd%'").number, 4000);
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions").number, rounds + 20);
    EXPECT_EQ(Ask("SELECT count(*) FROM users WHERE id = ?", pupil).number, 1);
}

TEST_F(RoomTest, NobodyWaitsUntilAllHaveBeenLookedAtOfWhomNothingMayGo) {
    constexpr int Regulars = 2000; // who have come back on other days
    const Guest ada(*this, "127.0.0.3");
    Ask("SELECT 1");
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            data.Run("WITH crowd(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM crowd WHERE i < ?) "
                     "INSERT INTO users (id, deviceToken, user, data, appData, memory) "
                     "SELECT 'crowd' || i, 'device' || i, user, data, appData, memory FROM crowd, users WHERE id = ?",
                     Regulars, ada.id);
            data.Run("INSERT INTO sessions (id, user, usedAt) "
                     "SELECT 'of ' || id, id, unixepoch() - 6000 FROM users WHERE id LIKE 'crowd%'");
            data.Run("INSERT INTO follows (follower, followed, createdAt) "
                     "SELECT id, ?, '2026' FROM users WHERE id LIKE 'crowd%'",
                     ada.id);
            data.Run("INSERT INTO room (user, house, bytes, cameAt) "
                     "SELECT id, 'house', 5000, unixepoch() - 5 * 86400 FROM users WHERE id LIKE 'crowd%'");
        });
    }
    Open(Ask("SELECT 1").size);
    constexpr int Newcomers = 5;
    for (int i = 0; i < Newcomers; ++i)
        EXPECT_FALSE(Guest(*this, "127.0.0." + std::to_string(4 + i)).id.empty());
    const int64_t lookedAt = Ask("SELECT count(*) FROM room WHERE lasting > 0").number;
    EXPECT_GT(lookedAt, 0);
    EXPECT_LT(lookedAt, 100 * Newcomers);
    EXPECT_EQ(Ask("SELECT count(*) FROM users WHERE id LIKE 'crowd%'").number, Regulars);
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

// As soon as very many have come from a school.
TEST_F(RoomTest, WhoeverPlaysHisFirstLevelStaysAndWhoeverHasLeftMakesWay) {
    constexpr const char* School = "127.0.0.9";
    constexpr int MostWhoNeedntWait = 300;
    Guest visitor(*this, School);
    Guest pupil(*this, School);
    {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] { data.Run("UPDATE sessions SET usedAt = usedAt - 4 * 60 * 60"); });
    }
    EXPECT_EQ(pupil.Send("GET", "/levels/resumeKingdomPlay").status, 200);
    for (int i = 0; i < MostWhoNeedntWait + 2; ++i)
        Guest(*this, School);
    EXPECT_EQ(pupil.Send("GET", "/inventory").status, 200);
    EXPECT_EQ(visitor.Send("GET", "/inventory").status, 401);
}

TEST_F(RoomTest, WhoeverOnlyComesPushesOutThoseWhoTakeMuchAndNobodyElse) {
    Guest ada(*this, "127.0.0.2");
    EXPECT_EQ(LeaveRound(ada), 200);
    for (int house = 3; house < 6; ++house) {
        Guest greedy(*this, "127.0.0." + std::to_string(house));
        for (int i = 0; i < 5; ++i)
            LeaveLevel(greedy);
    }
    const int64_t drafts = Ask("SELECT count(*) FROM levels WHERE published IS NULL").number;
    Open(Ask("SELECT 1").size);
    for (int i = 0; i < 20; ++i)
        EXPECT_FALSE(Guest(*this, "127.0.0.9").id.empty());
    EXPECT_LT(Ask("SELECT count(*) FROM levels WHERE published IS NULL").number, drafts);

    Ask("DELETE FROM levels WHERE owner IN (SELECT user FROM room WHERE bytes > 250000)");
    Open(Ask("SELECT 1").size);
    for (int i = 0; i < 20; ++i)
        EXPECT_FALSE(Guest(*this, "127.0.0.9").id.empty()) << "they make way for each other";
    EXPECT_EQ(Ask("SELECT count(*) FROM userLevelSessions WHERE user = ?", ada.id).number, 1);
}

} // namespace
} // namespace warren
