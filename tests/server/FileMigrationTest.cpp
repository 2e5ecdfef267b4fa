#include "AccountFixture.h"

#include "backend/FileManager.h"
#include "engine/Files.h"

namespace warren {
namespace {

namespace fs = std::filesystem;

struct FileMigrationTest : AccountTest {
    // Writes a player's files as older games did: into one folder for all players.
    void Leave(const std::string& userId) const {
        const std::string json = R"({"userId":")" + userId + "\"}";
        const fs::path device = DataFolder::Path();
        ASSERT_FALSE(Files::Write(device / "unsent_settings", json));
        ASSERT_FALSE(Files::Write(device / "unsent" / ("round of " + userId), json));
        ASSERT_FALSE(Files::Write(device / "unsaved_levels" / ("level of " + userId),
                                  Encryption::Encrypt(json, Encryption::LevelKey())));
    }
    // Which of these files are in the folder of the current player: "x" or "-" for each.
    static std::string Found(const std::string& userId) {
        std::string found;
        for (const std::string& name :
             {std::string("settings"), "unsent/round of " + userId, "edits/level of " + userId})
            found += fs::exists(*User::FileOf(name)) ? "x" : "-";
        return found;
    }
};

TEST_F(FileMigrationTest, AreMovedToTheFolderOfTheirPlayer) {
    const std::string ada = SignUp("ada@example.org").id;
    Leave(ada);
    Await(users->Logout());
    const std::string guest = Get(users->LoginAsGuest(nullptr)).user.id;
    EXPECT_EQ(Found(ada), "---");
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    EXPECT_EQ(Found(ada), "xxx");

    // An older version of the game has run on this device again. Its files must not replace newer ones.
    ASSERT_FALSE(Files::Write(*User::FileOf("settings"), "newer"));
    Leave(ada);
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    EXPECT_EQ(*FileManager::LoadFile(*User::FileOf("settings")), "newer");
    fs::remove(*User::FileOf("settings"));
    Get(users->Login("ada@example.org", "correct horse", nullptr));
    EXPECT_EQ(Found(ada), "xxx") << "the old file must be moved once the newer one is gone";
}

} // namespace
} // namespace warren
