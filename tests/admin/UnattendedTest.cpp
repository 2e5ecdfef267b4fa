// Runs the programs that work for a backend without a player, with a backend on this machine.

#include "server/KingdomFixture.h"

#include "admin/unattended/HintTesterScene.h"
#include "admin/unattended/LevelMigratorScene.h"
#include "backend/ContentManagers.h"
#include "backend/items/RemoteInventoryManager.h"

namespace warren {
namespace {

struct UnattendedTest : KingdomTest {
    static constexpr auto Password = "correct horse";

    template<class T> T& Begin(const std::string& email = Admin) {
        T& work = scene.Create("unattended").AddComponent<T>();
        work.testUserEmail = email;
        work.testUserPassword = Password;
        return work;
    }
    bool RunUntil(const std::function<bool()>& isSo) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            loop.RunFrame(0.001f);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return isSo();
    }
    int ExitCodeOf(const UnattendedScene& work) {
        return RunUntil([&work] { return work.exitCode.has_value(); }) ? *work.exitCode : -1;
    }

    void Change(Sql sql) const {
        Database data(folder.Path() / "backend.sqlite");
        data.Transaction([&] { data.Run(sql); });
    }
};

TEST_F(UnattendedTest, MigratorReportsItsResultByExitCode) {
    SignUp("eve@example.org");
    EXPECT_EQ(ExitCodeOf(Begin<LevelMigratorScene>(Admin)), LevelMigratorScene::LoginFailed);
    EXPECT_EQ(ExitCodeOf(Begin<LevelMigratorScene>("eve@example.org")), LevelMigratorScene::GetFailed);

    BecomeAnother();
    SignUp(Admin);
    EXPECT_EQ(ExitCodeOf(Begin<LevelMigratorScene>()), LevelMigratorScene::Complete)
        << "the migrator must succeed if there is nothing to migrate";

    const int32_t hash = Get(levels.GetLevel("forest_1", nullptr)).definitionHash;
    Change("UPDATE levels SET hashVersion = 1, json = json_set(json, '$.definitionHash', 7), "
           "published = json_set(published, '$.definitionHash', 7)");
    EXPECT_EQ(ExitCodeOf(Begin<LevelMigratorScene>()), LevelMigratorScene::Complete);
    EXPECT_EQ(Get(levels.PlayKingdomLevel("forest_1", nullptr)).level.definitionHash, hash);
    EXPECT_EQ(Await(levels.GetLevelToMigrate(nullptr)).failure->statusCode, 404);

    Change("UPDATE levels SET hashVersion = 1, json = json_set(json, '$.jsonDefinition', '{') WHERE id = 'forest_1'");
    Change("UPDATE levels SET hashVersion = 1 WHERE id = 'forest_2'");
    EXPECT_EQ(ExitCodeOf(Begin<LevelMigratorScene>()), LevelMigratorScene::Complete)
        << "an unreadable level must not stop the migrator";
    EXPECT_EQ(Await(levels.GetLevelToMigrate(nullptr)).failure->statusCode, 404);
}

// Wins, recorded rounds and hints contain the hash of the level's content, so the migrator must update it there, too.
TEST_F(UnattendedTest, MigratorKeepsAllRecordsOfALevel) {
    SignUp(Admin);
    Get(users->Login(Admin, Password, nullptr));
    BuilderItem thing;
    thing.name = "moon";
    thing.type = TileObjectType::Obstacle;
    auto& things = server.AddComponent<RemoteBuilderItemManager>();
    Get(things.CreateNewBuilderItem(thing));
    Get(referenceData.GetBuilderItemsTest(nullptr));
    Level level = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    const std::string crate = "\"ground\"";
    level.jsonDefinition.replace(level.jsonDefinition.find(crate), crate.size(), "\"moon\"");
    const int32_t hash = (*level.LoadLevelDefinition())->GetHashCode();
    level.definitionHash = level.validation->definitionHash = hash;
    Get(levels.PublishLevel(level, nullptr));
    const UserLevelSession round(hash, {*level.validation->replay});
    Get(sessions.Create(round, User::Current().id, level.id, nullptr));
    Level changed = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    changed.validation->definitionHash = 5; // the hash of the content with which the level was won
    Get(levels.UpdateLevelContent(changed, nullptr));

    Change(
        "UPDATE levels SET hashVersion = 1, wonHash = 7, json = json_set(json, '$.definitionHash', 7), "
        "published = json_set(published, '$.definitionHash', 7) WHERE owner IN (SELECT id FROM users WHERE password IS "
        "NOT NULL)");
    Change("UPDATE levels SET json = json_set(json, '$.validation.definitionHash', 7) WHERE published IS NOT NULL");
    Change("UPDATE userLevelSessions SET json = json_set(json, '$.levelDefinitionHash', 7)");
    ASSERT_FALSE(LocalBuilderItemManager::LoadShipped());
    EXPECT_EQ(ExitCodeOf(Begin<LevelMigratorScene>()), LevelMigratorScene::Complete);
    const Level now = Get(levels.GetLevel(level.id, nullptr));
    EXPECT_EQ(now.definitionHash, hash) << "the migrator must know the entities that only administrators can use";
    EXPECT_TRUE(now.IsValidated());
    EXPECT_EQ(Get(sessions.GetSessions(level.id, nullptr)).sessions.size(), 1u);
    EXPECT_FALSE(Get(levels.GetLevel(changed.id, nullptr)).IsValidated());
}

TEST_F(UnattendedTest, HintTesterRejectsForgedWins) {
    SignUp(Admin);
    const ServerContext tester = ServerContext::Instance();
    BecomeAnother();
    const Level level = Get(levels.PlayKingdomLevel("forest_1", nullptr)).level;
    Replay played;
    played.RecordInput(Direction::East, 40, 0);
    const UserLevelSession session(level.definitionHash, {UserLevelReplay(played, EndResult::Win, 3)});
    Get(sessions.Create(session, User::Current().id, level.id, nullptr));
    ServerContext::Instance() = tester;

    auto& once = Begin<HintTesterScene>();
    once.ReadCommandLine({"-type", "player", "-levelIdOverride", level.id, "-timeScale", "fast"});
    once.oneAndDone = true;
    EXPECT_EQ(ExitCodeOf(once), 0);
    EXPECT_FALSE(Get(replays.GetUntestedHint("type=player", nullptr)).userLevelReplay)
        << "the forged win must have been tested";
    const auto authors = Get(replays.GetUntestedHint("level=" + level.id, nullptr)).userLevelReplay;
    ASSERT_TRUE(authors);

    auto& that = Begin<HintTesterScene>();
    that.ReadCommandLine({"-replayIdOverride", authors->id, "-type"});
    EXPECT_EQ(ExitCodeOf(that), 0);
    EXPECT_FALSE(Get(replays.GetUntestedHint("level=" + level.id, nullptr)).userLevelReplay)
        << "the author's replay must have been tested";
    EXPECT_TRUE(Get(levels.PlayKingdomLevel(level.id, nullptr)).level.hasHint)
        << "the author's replay must become the level's hint";
}

TEST_F(UnattendedTest, HintsSkipLongPausesOfTheAuthor) {
    SignUp(Admin);
    Get(users->Login(Admin, Password, nullptr));
    Level level = Finished(Get(levels.CreateLevel(Template(), nullptr)));
    const UserLevelReplay solution = *Get(replays.GetUntestedHint("level=forest_1", nullptr)).userLevelReplay;
    Replay slow = *solution.GetReplay();
    const size_t half = slow.inputs.size() / 2;
    for (size_t i = 0; i < slow.inputs.size(); ++i)
        slow.inputs[i].tick += i < half ? 20'011 : 30'022;
    slow.lastGameplayTick.reset();
    level.validation->replay = UserLevelReplay(slow, EndResult::Win, 3);
    level = Get(levels.PublishLevel(level, nullptr)).level;

    auto& tester = Begin<HintTesterScene>();
    tester.ReadCommandLine({"-levelIdOverride", level.id, "-type", "player"});
    tester.oneAndDone = true;
    EXPECT_EQ(ExitCodeOf(tester), 0);
    BecomeAnother();
    Get(levels.PlaySharedLevel(level.sharingToken, nullptr));
    const UserLevelReplay hint = Get(server.AddComponent<RemoteInventoryManager>().UseHint(level.id, nullptr));
    EXPECT_EQ(hint.stepCount, solution.stepCount);
    EXPECT_LT(hint.tickDuration, solution.tickDuration + 400);
}

TEST_F(UnattendedTest, AllShippedHintsPassTheHintTester) {
    SignUp(Admin);
    const std::string own = ServerContext::Instance().cookie;
    auto& tester = Begin<HintTesterScene>();
    const auto hasTestedAll = [&] { return !Get(replays.GetUntestedHint("", nullptr)).userLevelReplay; };
    ASSERT_TRUE(RunUntil([&own] {
        const std::string& cookie = ServerContext::Instance().cookie;
        return !cookie.empty() && cookie != own; // true once the tester has logged in
    }));
    EXPECT_TRUE(RunUntil(hasTestedAll));
    EXPECT_FALSE(tester.exitCode) << "the tester must keep running, because more replays may arrive";
    Database data(folder.Path() / "backend.sqlite");
    Rows rows = data.Select("SELECT count(*), sum(published ->> 'hasHint') FROM levels JOIN testedHints ON level = id");
    ASSERT_TRUE(rows.Next());
    EXPECT_GT(rows.Integer(0), 50);
    EXPECT_EQ(rows.Integer(0), rows.Integer(1));
}

} // namespace
} // namespace warren
