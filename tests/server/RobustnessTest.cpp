#include "backend/Gzip.h"
#include "backend/RequestFailureInfo.h"
#include "backend/Signature.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/ServerStatus.h"
#include "client/TestClient.h"
#include "engine/Files.h"
#include "engine/FullDisk.h"
#include "engine/Reproducible.h"
#include "engine/TemporaryFolder.h"
#include "server/DataCopy.h"
#include "server/DatabaseRecovery.h"
#include "server/MaintenanceThread.h"
#include "server/RateLimiter.h"
#include "server/RawClient.h"
#include "server/ServerProcess.h"

#include <atomic>
#include <future>
#include <gtest/gtest.h>
#include <mutex>
#include <optional>
#include <thread>
#include <unistd.h>

// Damaged data, full disks, killed servers and the like. For a long run: --gtest_filter='Robust*' --gtest_repeat=200
namespace warren {

namespace {

LocalBackend::Settings In(const TemporaryFolder& folder) {
    LocalBackend::Settings settings;
    settings.data.folder = folder.Path();
    return settings;
}

} // namespace

// After an invalid header, the rest must not be read as another request.
TEST(RobustBackend, NothingIsReadAfterInvalidHeaders) {
    const TemporaryFolder folder;
    const LocalBackend backend(In(folder));
    constexpr auto Hidden = "GET /status HTTP/1.1\r\n\r\n";
    for (const std::string line : {"Content-Length: 999999999999999999999999", "Content-Length: -1",
                                   "Content-Length: 0", "Content-Length : 9", "Transfer-Encoding: chunked"}) {
        RawClient client(backend.Port());
        client.Send("POST /users/signup HTTP/1.1\r\n" + line + "\r\n\r\n" + Hidden);
        const std::string response = client.ReadAll();
        EXPECT_EQ(response.substr(9, 3), "400") << line;
        EXPECT_EQ(response.find("HTTP/1.1", 1), response.npos) << line;
    }
}

// By default, the server reports to the terminal in which it was started.
TEST(RobustBackend, UntrustedTextSendsNoEscapeSequencesToTheTerminal) {
    const TemporaryFolder folder;
    Backend backend({.folder = folder.Path(), .admins = {}});
    IncomingRequest request;
    request.verb = "GET";
    request.path = "/status";
    request.host = "\x1b[2Jelsewhere.example";
    testing::internal::CaptureStderr();
    backend.Answer(request);
    const std::string told = testing::internal::GetCapturedStderr();
    EXPECT_NE(told.find("?[2Jelsewhere.example"), told.npos) << told;
    EXPECT_EQ(told.find('\x1b'), told.npos);
}

TEST(RobustBackend, GzipBombIsRefused) {
    const TemporaryFolder folder;
    const LocalBackend backend(In(folder));
    TestClient client(backend.Port());
    EXPECT_EQ(client.Send("POST", "/users/forgotPassword", std::string(17 << 20, ' ') + "{}").status, 400);
}

TEST(RobustBackend, TheRateLimiterCountsTriesOfAllThreads) {
    constexpr int AtOnce = 100;
    RateLimiter patience(AtOnce, std::chrono::hours(1));
    std::atomic<int> allowed = 0;
    std::vector<std::thread> sides;
    for (int side = 0; side < 8; ++side) {
        sides.emplace_back([&] {
            for (int i = 0; i < AtOnce; ++i)
                allowed += patience.Try("he") ? 1 : 0;
        });
    }
    for (std::thread& side : sides)
        side.join();
    EXPECT_EQ(allowed, AtOnce);
}

// Players can't fill the disk by playing, or by logging in again and again.
TEST(RobustBackend, ThePlayersStoredDataIsLimited) {
    const TemporaryFolder folder;
    const LocalBackend backend(In(folder));
    TestClient client(backend.Port());
    for (int i = 0; i < 105; ++i)
        client.LogInAsGuest();
    const std::string round = R"({"jsonReplay":"{\"rest\":\")" + std::string(50'000, 'x') + R"(\"}"})";
    const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
    const std::string visit = R"({"levelDefinitionHash":)" + std::to_string(play.level.definitionHash) +
                              R"(,"replays":[)" + round + "," + round + "," + round + "]}";
    client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"plays":1})");
    for (int i = 0; i < 105; ++i)
        client.Send("POST", "/userLevelSessions/level/forest_1", "{}");
    EXPECT_EQ(client.Send("POST", "/userLevelSessions/level/forest_1", visit).status, 200);
    EXPECT_EQ(client.Send("GET", "/users").status, 200) << "the player must still be logged in";

    Database data(folder.Path() / "backend.sqlite");
    data.Transaction([&data] {
        const auto count = [&data](Sql sql) {
            Rows rows = data.Select(sql);
            return rows.Next() ? rows.Integer(0) : 0;
        };
        EXPECT_EQ(count("SELECT count(*) FROM userLevelSessions WHERE user IN "
                        "(SELECT id FROM users WHERE deviceToken IS NOT NULL)"),
                  6);
        EXPECT_EQ(count("SELECT json_array_length(json, '$.replays') FROM userLevelSessions ORDER BY number DESC"), 1);
        EXPECT_LE(count("SELECT count(*) FROM sessions"), 101);
        EXPECT_LE(count("SELECT count(*) FROM appSessions"), 21);
    });
}

TEST(RobustBackend, AFullDiskIsReportedAsSuch) {
    const TemporaryFolder folder;
    const LocalBackend backend(In(folder));
    TestClient client(backend.Port());
    client.LogInAsGuest();
    const auto changeLanguage = [&client] { return client.Send("PUT", "/users", R"({"language": "de"})"); };
    {
        const FullDisk full(0);
        const TestClient::Answer response = changeLanguage();
        EXPECT_EQ(response.status, ServerStatus::FullDisk);
        EXPECT_NE(response.body.find("is full"), std::string::npos) << response.body;
    }
    EXPECT_EQ(changeLanguage().status, 200);
}

TEST(RobustBackend, DamagedDataIsKeptUnderAnotherName) {
    const TemporaryFolder folder;
    ASSERT_FALSE(Files::Write(folder.Path() / "backend.sqlite", "no database, but somebody's only copy"));
    LocalBackend::Settings settings = In(folder);
    settings.data.report = [](std::string_view) {};
    const LocalBackend backend(settings);
    EXPECT_FALSE(TestClient(backend.Port()).LogInAsGuest().user.id.empty());
    size_t rescued = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder.Path()))
        rescued += entry.file_size() == 37;
    EXPECT_EQ(rescued, 1u);
}

// Damages a random page. Its data is recovered from the backup that was made when the server started.
TEST(RobustBackend, ADamagedPageLosesNoData) {
    constexpr size_t PageSize = 4096;
    static Random random(1);
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    LocalBackend::Settings settings = In(folder);
    std::string told;
    settings.data.report = [&told](std::string_view line) { told += line; };
    for (int32_t gold = 1; gold <= 3; ++gold) {
        {
            const LocalBackend backend(settings);
            TestClient client(backend.Port());
            client.LogInAsGuest();
            const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
            client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id,
                        R"({"plays":1,"goldFoundMask":)" + std::to_string((1 << gold) - 1) + "}");
        }
        {
            const LocalBackend started(settings);
            TestClient(started.Port()).Send("GET", "/referenceData/v2");
        }
        std::string bytes;
        ASSERT_FALSE(Files::Read(file, bytes));
        const auto pages = static_cast<int32_t>(bytes.size() / PageSize);
        const size_t begin = gold == 1 ? 0 : static_cast<size_t>(random.Next(pages)) * PageSize;
        if (gold < 3)
            std::generate_n(bytes.begin() + static_cast<ptrdiff_t>(begin), PageSize,
                            [] { return static_cast<char>(random.Next(256)); });
        ASSERT_FALSE(Files::Write(file, bytes));

        if (gold == 3) { // damages a record instead of a page: SQLite doesn't check JSON
            Database data(file);
            data.Transaction([&data] { data.Run("UPDATE content SET published = '{' WHERE id = 'forest'"); });
        }

        told.clear();
        {
            const LocalBackend backend(settings);
            TestClient client(backend.Port());
            EXPECT_EQ(client.LogInAsGuest().userData.inventory.gold, 10 * gold) << "the page at " << begin;
            const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
            EXPECT_EQ(play.userLevelData->plays, 1);
        }
        EXPECT_NE(told.find((folder.Path() / "backend.sqlite.damaged").string()), told.npos) << told;
    }
}

TEST(RobustBackend, ALostFileIsRecoveredFromItsBackupAndLog) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    LocalBackend::Settings settings = In(folder);
    std::string told;
    settings.data.report = [&told](std::string_view line) { told += line; };
    std::string id;
    {
        const LocalBackend backend(settings);
        TestClient client(backend.Port());
        id = client.LogInAsGuest().user.id;
        const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
        client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"goldFoundMask":7})");
    }
    std::filesystem::remove(file);
    std::filesystem::remove(file.string() + ".link"); // simulates a disk that doesn't support hard links
    const LocalBackend backend(settings);
    const ZBPLoginResponse login = TestClient(backend.Port()).LogInAsGuest();
    EXPECT_EQ(login.user.id, id);
    EXPECT_EQ(login.userData.inventory.gold, 30);
    EXPECT_NE(told.find("from the last copy"), told.npos);
}

// Triggers keep the ratings and win counts of levels up to date. Nothing recounts them later, so a mistake would stay.
TEST(RobustBackend, TheRatingsOfLevelsStayCorrect) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    const auto expectRightVotes = [&file] {
        Database data(file);
        data.Transaction([&data] {
            Rows wrong = data.Select(
                "SELECT level, rating, visitors, winners, winTime, publishedAt FROM visitedLevels EXCEPT "
                "SELECT levels.id, total(vote), count(visit.id), count(visit.json ->> 'wonAt'), "
                "total(visit.json ->> 'timePlayedUntilWin'), published ->> 'publishedAt' FROM levels "
                "LEFT JOIN userLevelData visit ON level = levels.id AND isVisit AND user <> owner WHERE owner IS "
                "NOT NULL GROUP BY levels.id");
            EXPECT_FALSE(wrong.Next()) << wrong.Text(0) << " has " << wrong.Integer(1) << " of " << wrong.Integer(2);
            Rows loved = data.Select("SELECT 1 FROM visitedLevels WHERE rating > 1");
            EXPECT_TRUE(loved.Next());
        });
    };
    {
        const LocalBackend backend(In(folder));
        for (const char* device : {"the device of who stays", "the device of who leaves"}) {
            TestClient client(backend.Port(), device);
            client.LogInAsGuest();
            const auto play = client.Send("GET", "/levels/communityPlay").As<PlayLevelResponse>();
            const std::string record = "/userLevelData/v2/" + play.userLevelData->id;
            for (const char* change : {R"({"rating":1})", R"({"wonAt":"now","timePlayedUntilWin":900,"rating":-1})"})
                EXPECT_EQ(client.Send("PUT", record, change).status, 200);
            expectRightVotes();
            if (std::string_view(device).ends_with("leaves"))
                EXPECT_EQ(client.Send("POST", "/users/deleteAccount", "{}").status, 200);
        }
        expectRightVotes();
    }
    std::filesystem::remove(file);
    std::filesystem::remove(file.string() + ".link");
    LocalBackend::Settings settings = In(folder);
    settings.data.report = [](std::string_view) {};
    {
        const LocalBackend rescued(settings);
    }
    expectRightVotes();
}

// The database file is lost. Its hard link still has the changes that are neither in the backup nor in the log, because
// SQLite has restarted the log.
TEST(RobustBackend, ALostFileLosesNoDataThatHasLeftTheLog) {
    const TemporaryFolder lived;
    const TemporaryFolder folder;
    const Database::RecoveryHooks hooks{[](std::string_view) {}, [](Database&) {}};
    {
        Database data(lived.Path() / "backend.sqlite", hooks);
        data.BackUp();
        data.Transaction([&data] { data.Run("INSERT INTO issuedItems (item, count) VALUES ('early', 1)"); });
        const std::string large(8 << 20, 'x'); // enough for SQLite to write the log into the file
        data.Transaction([&] { data.Run("INSERT INTO content (kind, id, position) VALUES (?, 'large', 1)", large); });
        data.Transaction(
            [&data] { data.Run("INSERT INTO giftCodes (code, product, description) VALUES ('late', 'x', 'x')"); });
        // Copies everything but the database file, as if the server were killed and the file lost.
        for (const auto& entry : std::filesystem::directory_iterator(lived.Path())) {
            if (entry.path().filename() != "backend.sqlite")
                std::filesystem::copy_file(entry.path(), folder.Path() / entry.path().filename());
        }
    }
    Database data(folder.Path() / "backend.sqlite", hooks);
    data.Transaction([&data] {
        EXPECT_TRUE(data.Select("SELECT 1 FROM issuedItems WHERE item = 'early'").Next());
        EXPECT_TRUE(data.Select("SELECT 1 FROM giftCodes WHERE code = 'late'").Next());
    });
}

// Neither server may overwrite the backup that the other one is writing.
TEST(RobustBackend, TwoServersOfOneFolderBackUpInTurn) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    const auto copy = [&file] {
        Database data(file);
        for (int i = 0; i < 10; ++i)
            EXPECT_NO_THROW(data.BackUp());
    };
    copy();
    std::thread other(copy);
    copy();
    other.join();
    EXPECT_EQ(DatabaseRecovery::NumberOfCopy(file.string() + ".copy"), 30);
}

// Copying the file itself would mix data from before and after a change.
TEST(RobustBackend, ACopyMadeDuringWritesIsComplete) {
    const TemporaryFolder folder;
    const std::filesystem::path lived = folder.Path() / "lived";
    std::filesystem::create_directories(lived / "mail");
    ASSERT_FALSE(Files::Write(lived / "mail/confirm-ada.html", "That's me"));
    Database data(lived / "backend.sqlite");
    std::atomic<int64_t> written = 0;
    std::atomic<bool> isEnough = false;
    std::thread writer([&] {
        while (!isEnough) {
            data.Transaction([&] {
                data.Run("INSERT INTO issuedItems (item, count) VALUES (?, 1)",
                         std::to_string(written) + std::string(100'000, 'x'));
            });
            ++written;
        }
    });
    std::filesystem::create_directories(lived / "mail/passed on");
    for (const std::string name : {"1", "2", "3", "4", "lived/5"}) {
        const int64_t before = written;
        const std::filesystem::path copy = folder.Path() / name;
        CopyData(lived, copy);
        EXPECT_FALSE(DatabaseRecovery::IsDamaged(copy / "backend.sqlite"));
        EXPECT_TRUE(std::filesystem::exists(copy / "mail/confirm-ada.html"));
        Database restored(copy / "backend.sqlite");
        Rows rows = restored.Select("SELECT count(*) FROM issuedItems");
        EXPECT_TRUE(rows.Next());
        EXPECT_GE(rows.Integer(0), before);
    }
    isEnough = true;
    writer.join();
    EXPECT_THROW(CopyData(lived, folder.Path() / "1"), std::runtime_error); // refuses to overwrite an earlier copy
}

// With much data, a backup takes minutes, and so does the daily cleaning.
TEST(RobustBackend, StoppingDoesntWaitForABackup) {
    const MaintenanceThread::Work nothing = [](const MaintenanceThread::IsWanted&) {};
    for (const bool isCopy : {false, true}) {
        std::atomic<bool> isWorking = false;
        bool isGivenUp = false;
        const MaintenanceThread::Work work = [&](const MaintenanceThread::IsWanted& isWanted) {
            if (isWorking.exchange(true))
                return; // only the first call takes long; the last backup at the end returns immediately
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
            while (!isGivenUp && std::chrono::steady_clock::now() < end)
                isGivenUp = !isWanted();
        };
        {
            MaintenanceThread maintenance(isCopy ? nothing : work, isCopy ? work : nothing);
            maintenance.Begin();
            while (!isWorking)
                std::this_thread::yield();
        }
        EXPECT_TRUE(isGivenUp) << isCopy;
    }

    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    Database data(file);
    data.BackUp();
    data.BackUp([] { return false; });
    EXPECT_EQ(DatabaseRecovery::NumberOfCopy(file.string() + ".copy"), 1);
    EXPECT_FALSE(std::filesystem::exists(file.string() + ".copy.new"));

    constexpr int Texts = 100;
    data.Transaction([&data] {
        for (int i = 0; i < Texts; ++i)
            data.Run("INSERT INTO content (kind, id, position, json) VALUES ('long', ?, 0, '{}')", std::to_string(i));
    });
    int asked = 0;
    data.BackUp([&asked] { return ++asked > 0; });
    EXPECT_GE(asked, Texts) << "a backup must be able to end after each row";
}

TEST(RobustBackend, ANewerBackupIsKeptWhenAnOldFileIsRestored) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    LocalBackend::Settings settings = In(folder);
    std::string told;
    settings.data.report = [&told](std::string_view line) { told += line; };
    const auto play = [&settings] {
        const LocalBackend backend(settings);
        return TestClient(backend.Port()).LogInAsGuest().userAppData.sessionCount;
    };
    EXPECT_EQ(play(), 1);
    std::filesystem::copy_file(file, folder.Path() / "backup");
    EXPECT_EQ(play(), 2);
    EXPECT_EQ(told, "");
    std::filesystem::copy_file(folder.Path() / "backup", file, std::filesystem::copy_options::overwrite_existing);
    EXPECT_EQ(play(), 2) << "the server must use the restored backup";
    EXPECT_NE(told.find("backend.sqlite.newer"), told.npos) << told;
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".newer"));
}

// An older server couldn't read the converted data any more.
TEST(RobustBackend, DataIsntConvertedWhileAnOlderServerUsesIt) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    Database older(file);
    older.Transaction([&older] {
        older.Select("PRAGMA user_version = 50").Next();
        older.Run("INSERT INTO content (kind, id, position) VALUES ('item', 'of before', 0)");
    });
    EXPECT_THROW(Backend({.folder = folder.Path(), .admins = {}}), DataInUseError);
    older.Transaction([&older] {
        Rows version = older.Select("PRAGMA user_version");
        EXPECT_TRUE(version.Next());
        EXPECT_EQ(version.Integer(0), 50);
        Rows content = older.Select("SELECT count(*) FROM content");
        EXPECT_TRUE(content.Next());
        EXPECT_EQ(content.Integer(0), 1);
    });
}

TEST(RobustBackend, DataThatIsTooOldIsRefusedUnchanged) {
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    Database(file).Select("PRAGMA user_version = 49").Next();
    std::string before;
    std::string after;
    ASSERT_FALSE(Files::Read(file, before));
    EXPECT_THROW(Backend({.folder = folder.Path(), .admins = {}}), OlderDataError);
    ASSERT_FALSE(Files::Read(file, after));
    EXPECT_TRUE(before == after);
}

TEST(RobustBackend, AFileCopiedWithoutItsLogIsReported) {
    const TemporaryFolder folder;
    const TemporaryFolder restored;
    const auto open = [](const TemporaryFolder& where) {
        std::string told;
        const Database data(where.Path() / "backend.sqlite",
                            {[&told](std::string_view line) { told += line; }, [](Database&) {}});
        return told;
    };
    {
        const Database data(folder.Path() / "backend.sqlite");
        std::filesystem::copy_file(folder.Path() / "backend.sqlite", restored.Path() / "backend.sqlite");
    }
    EXPECT_NE(open(restored).find("without its log"), std::string::npos);
    EXPECT_EQ(open(restored), "") << "the missing log must be reported only once";
    EXPECT_EQ(open(folder), "") << "a properly closed database must not be reported";
}

// Restores a copy after a power failure, or on a machine where the server was tried before.
TEST(RobustBackend, ACopyRestoredOverOtherDataIsComplete) {
    const TemporaryFolder lived;
    const TemporaryFolder other;
    const TemporaryFolder copies;
    const std::filesystem::path copy = copies.Path() / "copy";
    {
        const LocalBackend backend(In(lived));
        TestClient(backend.Port(), "the device of Ada").LogInAsGuest();
        CopyData(lived.Path(), copy);
    }
    for (const std::filesystem::path& restored : {copy, lived.Path()}) {
        const TemporaryFolder place;
        {
            const LocalBackend backend(In(other));
            for (int player = 0; player < 20; ++player)
                TestClient(backend.Port(), "the device of player " + std::to_string(player)).LogInAsGuest();
            // Copies the files as a killed server would leave them.
            for (const char* name : {"backend.sqlite", "backend.sqlite-wal"})
                std::filesystem::copy_file(other.Path() / name, place.Path() / name);
        }
        std::filesystem::copy(restored, place.Path(),
                              std::filesystem::copy_options::overwrite_existing |
                                  std::filesystem::copy_options::recursive);
        const LocalBackend backend(In(place));
        EXPECT_EQ(TestClient(backend.Port(), "the device of Ada").LogInAsGuest().userAppData.sessionCount, 2);
        EXPECT_EQ(TestClient(backend.Port(), "the device of player 7").LogInAsGuest().userAppData.sessionCount, 1);
    }
}

// The data folder may be an administrator's home folder, for example.
TEST(RobustBackend, AnExistingFolderKeepsItsPermissions) {
    using std::filesystem::perms;
    const TemporaryFolder folder;
    const perms open = perms::owner_all | perms::group_all | perms::others_read | perms::others_exec;
    std::filesystem::permissions(folder.Path(), open);
    {
        const LocalBackend backend(In(folder));
        TestClient client(backend.Port());
        client.LogInAsGuest();
        client.SignUp("bob@example.org", folder.Path());
    }
    EXPECT_EQ(std::filesystem::status(folder.Path()).permissions(), open);
    for (const auto& entry : std::filesystem::directory_iterator(folder.Path())) {
        const perms others = entry.status().permissions() & (perms::group_all | perms::others_all);
        EXPECT_EQ(others, perms::none) << entry.path();
    }
}

// SQLite would silently drop everything after the damaged page.
TEST(RobustBackend, ADamagedPageInTheLogLosesNoData) {
    constexpr std::ptrdiff_t InThird = 32 + 2 * (24 + 4096) + 1000;
    const TemporaryFolder lived;
    const TemporaryFolder folder;
    const auto deviceOf = [](int player) { return "the device of the player " + std::to_string(player); };
    {
        const LocalBackend backend(In(lived));
        for (int player = 0; player < 20; ++player)
            TestClient(backend.Port(), deviceOf(player)).LogInAsGuest();
        // Copies the files as a power failure would leave them.
        for (const char* name : {"backend.sqlite", "backend.sqlite-wal"})
            std::filesystem::copy_file(lived.Path() / name, folder.Path() / name);
    }
    std::string log;
    ASSERT_FALSE(Files::Read(folder.Path() / "backend.sqlite-wal", log));
    log.at(InThird) ^= 1;
    ASSERT_FALSE(Files::Write(folder.Path() / "backend.sqlite-wal", log));

    LocalBackend::Settings settings = In(folder);
    std::string told;
    settings.data.report = [&told](std::string_view line) { told += line; };
    const LocalBackend backend(settings);
    EXPECT_NE(told.find("backend.sqlite.damaged"), told.npos);
    for (int player = 0; player < 20; ++player)
        EXPECT_EQ(TestClient(backend.Port(), deviceOf(player)).LogInAsGuest().userAppData.sessionCount, 2) << player;
}

TEST(RobustBackend, RowsBetweenDamagedPagesAreRecovered) {
    constexpr int Count = 2000;
    constexpr size_t PageSize = 4096;
    const TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "backend.sqlite";
    {
        Database data(file);
        data.Transaction([&data] {
            for (int item = 0; item < Count; ++item)
                data.Run("INSERT INTO issuedItems (item, count) VALUES (?, ?)",
                         std::to_string(10'000 + item) + std::string(50, '.'), item);
        });
    }
    std::string bytes;
    ASSERT_FALSE(Files::Read(file, bytes));
    for (const char* lost : {"10100.", "11900."}) {
        ASSERT_NE(bytes.find(lost), bytes.npos);
        bytes.replace(bytes.find(lost) / PageSize * PageSize, PageSize, PageSize, '\0');
    }
    ASSERT_FALSE(Files::Write(file, bytes));
    EXPECT_TRUE(DatabaseRecovery::IsDamaged(file));
    EXPECT_GT(DatabaseRecovery::CarryOver(file, "none", "none", folder.Path() / "new").records, Count * 9 / 10);
}

TEST(RobustBackend, DamagedRequestsGetAClearError) {
    constexpr int Count = 500;
    static Random random(1); // static, so that a repeated test uses other random numbers
    const TemporaryFolder folder;
    Backend::Settings settings{.folder = folder.Path(), .admins = {}};
    std::string faults;
    settings.report = [&faults](std::string_view line) { faults += std::string(line) + "\n"; };
    Backend backend(settings);

    const std::string token = "0123456789abcdef0123456789abcdef";
    const auto ask = [&](const std::string& verb, const std::string& path, const std::string& json) {
        IncomingRequest request;
        request.verb = verb;
        request.path = path;
        request.deviceToken = token;
        if (!json.empty()) {
            request.SetBody(Gzip::Compress(json));
            request.signature = CreateSignature(json, token);
        }
        return request;
    };
    LoginRequest login;
    login.device.token = token;
    backend.Answer(ask("POST", "/users/login/v2/guest", ToJson(login)));
    const auto play = FromJson<PlayLevelResponse>(backend.Answer(ask("GET", "/levels/forest_1/kingdomPlay", "")).json);
    ASSERT_TRUE(play);

    const IncomingRequest whole[] = {
        ask("POST", "/users/login/v2/guest", ToJson(login)),
        ask("PUT", "/userData", R"({"notificationsEnabledByType":{"4":false},"trackingPermissionState":1})"),
        ask("PUT", "/userAppData", R"({"spectateEnabled":false})"),
        ask("PUT", "/users", R"({"usernameDisplay":"Ada","language":"en"})"),
        ask("PUT", "/userLevelData/v2/" + play->userLevelData->id, R"({"plays":1,"bestTime":5,"goldFoundMask":7})"),
        ask("POST", "/userLevelSessions/level/forest_1", R"({"replays":[{"jsonReplay":"{}","endResult":1}]})"),
        ask("GET", "/levels/forest_1", ""),
        ask("GET", "/realms/v2/forest/progress", ""),
    };
    const auto damage = [](std::string& text) {
        const int32_t length = static_cast<int32_t>(text.size());
        if (length == 0)
            return;
        const auto at = static_cast<size_t>(random.Next(length));
        switch (random.Next(4)) {
        case 0:
            text[at] = static_cast<char>(random.Next(256));
            break;
        case 1:
            text.erase(at, 1 + static_cast<size_t>(random.Next(8)));
            break;
        case 2:
            text.insert(at, text.substr(at / 2));
            break;
        default:
            text.insert(at, std::string(1, "{}[],:\"-9%/\0"[random.Next(12)]));
        }
    };
    for (int i = 0; i < Count; ++i) {
        IncomingRequest request = whole[random.Next(std::size(whole))];
        std::string body = request.readBody ? request.readBody() : std::string();
        std::string json = *Gzip::Decompress(body, 1 << 20);
        switch (random.Next(4)) {
        case 0:
            damage(request.path);
            break;
        case 1:
            damage(body);
            request.SetBody(body);
            break;
        default: // damages the JSON, but signs it correctly, so that the server parses it
            damage(json);
            request.SetBody(json.empty() ? "" : Gzip::Compress(json));
            request.signature = CreateSignature(json, token);
        }
        const OutgoingResponse response = backend.Answer(request);
        EXPECT_LT(response.status, 500) << request.verb << " " << request.path << " " << json;
        if (response.status >= 400) {
            const auto error = FromJson<ErrorResponse>(response.json);
            EXPECT_TRUE(error && error->error && !error->error->message.empty());
        }
    }
    EXPECT_EQ(faults, "");
    EXPECT_EQ(backend.Answer(ask("GET", "/users", "")).status, 200) << "the player must still be logged in";
}

// Each request adds a row, and each new piece of gold is paid. After the server was killed, no row may be missing,
// incomplete or stored twice.
TEST(RobustBackend, AKilledServerLosesNoAnsweredRequests) {
    constexpr int Kills = 6;
    static Random random(1);
    const TemporaryFolder folder;
    int64_t answered = 0;
    int64_t stored = 0;
    for (int kill = 0; kill < Kills; ++kill) {
        ServerProcess server(In(folder));
        TestClient client(server.Port());
        client.LogInAsGuest();
        const std::string level = "forest_" + std::to_string(kill % 5 + 1);
        const auto play = client.Send("GET", "/levels/" + level + "/kingdomPlay").As<PlayLevelResponse>();
        std::thread killer([&, delay = random.Next(40)] {
            std::this_thread::sleep_for(std::chrono::milliseconds(delay));
            server.Kill();
        });
        for (int i = 0;; ++i) {
            const std::string mask = std::to_string((2 << i % 3) - 1);
            if (play.userLevelData)
                client.Send("PUT", "/userLevelData/v2/" + play.userLevelData->id, R"({"goldFoundMask":)" + mask + "}");
            if (client.Send("POST", "/userLevelSessions/level/" + level, "{}").status != 200)
                break;
            answered++;
        }
        killer.join();

        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] {
            // Counts the added rows by their highest number, because the oldest rows were deleted.
            Rows sessions = data.Select("SELECT max(number) - sum(deviceToken IS NULL) FROM userLevelSessions "
                                        "JOIN users ON users.id = userLevelSessions.user");
            ASSERT_TRUE(sessions.Next());
            stored = sessions.Integer(0);
            Rows gold = data.Select("SELECT data -> 'inventory' ->> 'gold', (SELECT sum(CASE json ->> 'goldFoundMask' "
                                    "WHEN 7 THEN 30 WHEN 3 THEN 20 WHEN 1 THEN 10 ELSE 0 END) FROM userLevelData) "
                                    "FROM users WHERE deviceToken IS NOT NULL");
            ASSERT_TRUE(gold.Next());
            EXPECT_EQ(gold.Integer(0), gold.Integer(1));
        });
        // The last request may have been carried out without a response.
        EXPECT_GE(stored, answered);
        EXPECT_LE(stored, answered + 1);
        answered = stored;
    }
}

// Kills the recovery at a random moment. The next start repeats or finishes it.
TEST(RobustBackend, AKilledRecoveryLosesNoData) {
    constexpr int Kills = 8;
    static Random random(1);
    const Database::RecoveryHooks hooks{[](std::string_view) {}, [](Database&) {}};
    const TemporaryFolder lived;
    {
        Database data(lived.Path() / "backend.sqlite", hooks);
        data.Transaction([&data] { // a large row, so that the recovery takes a while
            data.Run("INSERT INTO issuedItems (item, count) VALUES (?, 1)", std::string(4 << 20, 'x'));
        });
        data.BackUp();
        data.Transaction([&data] { data.Run("INSERT INTO issuedItems (item, count) VALUES ('in the log', 1)"); });
        std::filesystem::copy(lived.Path(), lived.Path() / "killed");
    }
    ASSERT_FALSE(Files::Write(lived.Path() / "killed/backend.sqlite", std::string(50'000, '?')));
    int32_t milliseconds = 0; // duration of a recovery
    for (int kill = 0; kill <= Kills; ++kill) {
        const TemporaryFolder folder;
        std::filesystem::copy(lived.Path() / "killed", folder.Path());
        const std::filesystem::path file = folder.Path() / "backend.sqlite";
        if (kill > 0) {
            ChildProcess other;
            other.id = ::fork();
            if (other.id == 0) {
                ChildProcess::EndWithParent();
                const Database data(file, hooks);
                ::_exit(0);
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(random.Next(milliseconds)));
        }
        const auto begin = std::chrono::steady_clock::now();
        Database data(file, hooks);
        if (kill == 0)
            milliseconds = 1 + static_cast<int32_t>((std::chrono::steady_clock::now() - begin).count() / 1'000'000);
        data.Transaction(
            [&data] { EXPECT_TRUE(data.Select("SELECT 1 FROM issuedItems WHERE item = 'in the log'").Next()); });
    }
}

// Deletes the file after each kill. The log still has all changes since the backup.
TEST(RobustBackend, AKilledServerWithoutItsFileLosesNoAnsweredRequests) {
    constexpr int Kills = 4;
    static Random random(1);
    const TemporaryFolder folder;
    LocalBackend::Settings settings = In(folder);
    settings.data.report = [](std::string_view) {};
    { // creates a backup
        const LocalBackend backend(settings);
        TestClient(backend.Port()).LogInAsGuest();
    }
    int32_t plays = 0;
    for (int kill = 0; kill < Kills; ++kill) {
        ServerProcess server(settings);
        TestClient client(server.Port());
        client.LogInAsGuest();
        const auto play = client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>();
        ASSERT_TRUE(play.userLevelData);
        EXPECT_GE(play.userLevelData->plays, plays);
        std::thread killer([&server, delay = random.Next(60)] {
            std::this_thread::sleep_for(std::chrono::milliseconds(delay));
            server.Kill();
        });
        const std::string path = "/userLevelData/v2/" + play.userLevelData->id;
        while (client.Send("PUT", path, R"({"plays":)" + std::to_string(plays + 1) + "}").status == 200)
            ++plays;
        killer.join();
        std::filesystem::remove(folder.Path() / "backend.sqlite");
        std::filesystem::remove(folder.Path() / "backend.sqlite.link");
    }
    const LocalBackend backend(settings);
    TestClient client(backend.Port());
    client.LogInAsGuest();
    EXPECT_GE(client.Send("GET", "/levels/forest_1/kingdomPlay").As<PlayLevelResponse>().userLevelData->plays, plays);
}

} // namespace warren
