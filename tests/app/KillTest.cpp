// A second process wins the first level, and is killed right afterwards. WARREN_KILLS sets how often.

#include "AppFixture.h"
#include "AuthorsMoves.h"
#include "InProject.h"
#include "SecondProcess.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/Logger.h"
#include "engine/RecordFile.h"

#include <cstdlib>
#include <random>

namespace warren {
namespace {

// Each round of the main test has two lives in the same folder: the second process plays and wins,
// then this process opens the folder as a player starting the game again would. Both use this
// fixture.
struct KillTest : AppTest {
    void OpenFirstLevel() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return CanPlay() && PlayScene()->Manager().Environment().IsSpawnComplete(); }));
    }

    // Ignores unfinished files, which a killed program leaves behind.
    bool IsAllSent() const {
        // A folder that cannot be opened gives an empty range, for which all_of is true, so a
        // missing folder counts as all sent.
        std::error_code ignored;
        const std::filesystem::directory_iterator files(folder.Path() / "unsent", ignored);
        return std::ranges::all_of(
            files, [](const auto& file) { return file.path().filename().string().starts_with(".unsaved-"); });
    }
};

// Runs in the second process, which wins the level. Tells the test as soon as the win is logged.
TEST_F(KillTest, DISABLED_Winner) {
    ASSERT_TRUE(SecondProcess::Begin());
    const auto level = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
    ASSERT_TRUE(level) << level.Error();
    OpenFirstLevel();
    // The listener is added before the round is played, or the win could be logged unheard.
    const auto told = Logger::OnCrashReportLine().Add([](std::string_view line) {
        if (line.ends_with("Ending round with result: Win"))
            ASSERT_TRUE(SecondProcess::Say());
    });
    const auto run = [this] { return RunFrame(); };
    ASSERT_TRUE(PlayLikeItsAuthor(PlayScene()->Play().Game(), *level->validation->replay->GetReplay(), run,
                                  [this] { return PlayScene()->Manager().gameState->HasEnded(); }));
    // Frames go on at about their real pace after the win, so the kill can fall into whatever the
    // game does next.
    do {
        std::this_thread::sleep_for(std::chrono::duration<float>(MainLoop::FixedDelta));
    } while (run());
}

TEST_F(KillTest, KillingTheGameNeverLosesAVisibleWin) {
    constexpr int LongestDelay = 40'000; // microseconds
    const char* setting = std::getenv("WARREN_KILLS");
    // The fixed seed gives the same delays in each run.
    std::mt19937 random(1);
    for (int kills = setting ? std::atoi(setting) : 3; kills > 0; --kills) {
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directories(folder.Path());
        SecondProcess winner("KillTest.DISABLED_Winner", folder.Path());
        ASSERT_TRUE(winner.Hear());
        // From 0 to 39,999 microseconds, counted from the news of the win.
        const std::chrono::microseconds delay(random() % LongestDelay);
        std::this_thread::sleep_for(delay);
        winner.Kill();

        OpenFirstLevel();
        // The game may open here or already at a later level. Only the won level can show its
        // gold.
        if (PlayScene()->LevelId() == "forest_1") {
            EXPECT_EQ(PlayScene()->Manager().gameState->goldIndexesFound.size(), 3u)
                << "the level must show the gold that the player has found";
        }
        // Before this the win may still be on its way, and the answer below would prove nothing.
        ASSERT_TRUE(WaitUntil([this] { return IsAllSent(); }));
        const auto response = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
        ASSERT_TRUE(response.success);
        const UserLevelData& known = *response.success->responseObject.userLevelData;
        EXPECT_FALSE(known.wonAt.empty()) << "killed after " << delay.count() << " microseconds";
        // 7 is binary 111, one bit for each of the three gold pieces. One play means that sending
        // the win after the restart has not counted the round twice.
        EXPECT_EQ(known.goldFoundMask, 7);
        EXPECT_EQ(known.plays, 1);
        Close();
    }
}

} // namespace
} // namespace warren
