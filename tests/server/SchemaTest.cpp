#include "client/TestClient.h"

#include "engine/TemporaryFolder.h"
#include "level/LocalBuilderItemManager.h"
#include "server/LocalBackend.h"
#include "server/Schema.h"
#include "server/Secrets.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

namespace warren {
namespace {

void Execute(sqlite3* data, const std::string& sql) {
    ASSERT_EQ(sqlite3_exec(data, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(data);
}

std::string Account(const std::string& id, const std::string& email, const std::string& confirmed) {
    return "INSERT INTO users (id, email, password, deviceToken, user, data, appData, memory) VALUES ('" + id + "', " +
           (confirmed.empty() ? "NULL" : "'" + email + "'") + ", '" +
           Secrets::HashPassword(id + "'s password", Secrets::Hash(email)) + "', 'device of " + id +
           "', json_object('id', '" + id + "', 'email', '" + email + "', 'confirmedAt', '" + confirmed +
           "'), '{}', '{}', '{}');";
}

// A school class has signed up with its teacher's address, and never opened a link to confirm it.
TEST(Schema, PlayersOfTheOldestVersionStillLogIn) {
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    const TemporaryFolder folder;
    sqlite3* data = nullptr;
    ASSERT_EQ(sqlite3_open((folder.Path() / "backend.sqlite").c_str(), &data), SQLITE_OK);
    Execute(data, Schema::StepTo(Schema::First));
    Execute(data, Account("ann", "teacher@school.example", "") + Account("ben", "teacher@school.example", "") +
                      Account("ada", "ada@example.org", "2026-01-01T00:00:00Z") +
                      "INSERT INTO earlierAddresses (email, user, since) VALUES ('mistyped@school.example', 'ann', 0);"
                      "PRAGMA user_version = " +
                      std::to_string(Schema::First));
    sqlite3_close(data);

    LocalBackend::Settings settings;
    settings.data.folder = folder.Path();
    settings.data.admins = {"ada@example.org"};
    const LocalBackend backend(settings);
    TestClient client(backend.Port());
    const auto logIn = [&client](const std::string& email, const std::string& id) {
        return client.LogIn(email, id + "'s password").As<ZBPLoginResponse>().user;
    };
    EXPECT_EQ(logIn("teacher@school.example", "ann").id, "ann");
    EXPECT_EQ(logIn("mistyped@school.example", "ann").id, "ann");
    EXPECT_EQ(logIn("teacher@school.example", "ben").id, "ben");
    EXPECT_FALSE(logIn("teacher@school.example", "ben").confirmedAt.empty());
    EXPECT_TRUE(logIn("ada@example.org", "ada").isAdmin);
}

} // namespace
} // namespace warren
