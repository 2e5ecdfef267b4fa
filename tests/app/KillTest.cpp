// A program of its own wins the first level and is killed right after.

#include "AppFixture.h"
#include "AuthorsMoves.h"
#include "InProject.h"
#include "KilledGame.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/Logger.h"
#include "engine/RecordFile.h"

namespace warren {
namespace {

struct KillTest : AppTest {
    void OpenFirstLevel() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->Manager().Environment().IsSpawnComplete(); }));
    }

    // What was being written when the program was killed stays behind, and is nobody's.
    bool IsAllSent() const {
        std::error_code none;
        const std::filesystem::directory_iterator files(folder.Path() / "unsent", none);
        return std::ranges::all_of(
            files, [](const auto& file) { return file.path().filename().string().starts_with(".unsaved-"); });
    }
};

// What that program does. Its log is the first to tell of the win.
TEST_F(KillTest, DISABLED_Winner) {
    KilledGame::Join();
    const auto level = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
    ASSERT_TRUE(level) << level.Error();
    OpenFirstLevel();
    const auto told = Logger::OnCrashReportLine().Add([](std::string_view line) {
        if (line.ends_with("Ending round with result: Win"))
            KilledGame::Tell('w');
    });
    const auto run = [this] { return program->RunFrame(MainLoop::FixedDelta); };
    ASSERT_TRUE(PlayLikeItsAuthor(PlayScene()->Play().Game(), *level->validation->replay->GetReplay(), run,
                                  [this] { return PlayScene()->Manager().gameState->HasEnded(); }));
    do {
        std::this_thread::sleep_for(std::chrono::duration<float>(MainLoop::FixedDelta));
    } while (run());
}

TEST_F(KillTest, TakesNoWinThatWasSeen) {
    for (int kills = KillCount(); kills > 0; --kills) {
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directories(folder.Path());
        KilledGame game(folder.Path(), "KillTest.DISABLED_Winner");
        ASSERT_EQ(game.KillWithin(std::chrono::milliseconds(40)), "w");

        OpenFirstLevel();
        if (PlayScene()->LevelId() == "forest_1") {
            EXPECT_EQ(PlayScene()->Manager().gameState->goldIndexesFound.size(), 3u) << "the player sees his gold";
        }
        ASSERT_TRUE(WaitUntil([this] { return IsAllSent(); }));
        const auto answer = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
        ASSERT_TRUE(answer.success);
        const UserLevelData& known = *answer.success->responseObject.userLevelData;
        EXPECT_FALSE(known.wonAt.empty());
        EXPECT_EQ(known.goldFoundMask, 7);
        EXPECT_EQ(known.plays, 1);
        Close();
    }
}

} // namespace
} // namespace warren
