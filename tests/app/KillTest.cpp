// A program of its own wins the first level and is killed right after. WARREN_KILLS says how often.

#include "AppFixture.h"
#include "AuthorsMoves.h"
#include "InProject.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/Logger.h"
#include "engine/RecordFile.h"

#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <random>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace warren {
namespace {

constexpr const char* WinnersFolder = "WARREN_WINNERS_FOLDER";
constexpr int WinnersVoice = 3; // the descriptor by which it tells of its win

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

    // Returns with its process, once a player could see the win; 0 when there is none.
    pid_t StartWinner() const {
        ::setenv(WinnersFolder, folder.Path().c_str(), 1);
        // It plays, whichever share of the tests this process runs.
        ::unsetenv("GTEST_TOTAL_SHARDS");
        ::unsetenv("GTEST_SHARD_INDEX");
        int said[2];
        if (::pipe2(said, O_CLOEXEC) != 0)
            return 0;
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, said[1], WinnersVoice);
        const char* arguments[] = {"winner", "--gtest_filter=KillTest.DISABLED_Winner",
                                   "--gtest_also_run_disabled_tests", nullptr};
        pid_t winner = 0;
        ::posix_spawn(&winner, "/proc/self/exe", &files, nullptr, const_cast<char**>(arguments), environ);
        posix_spawn_file_actions_destroy(&files);
        ::close(said[1]);
        char letter = 0;
        const bool hasWon = ::read(said[0], &letter, 1) == 1;
        ::close(said[0]);
        return hasWon ? winner : 0;
    }
};

// What that program does. Its log is the first to tell of the win.
TEST_F(KillTest, DISABLED_Winner) {
    const char* winnersFolder = std::getenv(WinnersFolder);
    ASSERT_TRUE(winnersFolder);
    DataFolder::Override(winnersFolder);
    const auto level = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
    ASSERT_TRUE(level) << level.Error();
    OpenFirstLevel();
    const auto told = Logger::OnCrashReportLine().Add([](std::string_view line) {
        if (line.ends_with("Ending round with result: Win"))
            ASSERT_EQ(::write(WinnersVoice, "!", 1), 1);
    });
    const auto run = [this] { return program->RunFrame(MainLoop::FixedDelta); };
    ASSERT_TRUE(PlayLikeItsAuthor(PlayScene()->Play().Game(), *level->validation->replay->GetReplay(), run,
                                  [this] { return PlayScene()->Manager().gameState->HasEnded(); }));
    do {
        std::this_thread::sleep_for(std::chrono::duration<float>(MainLoop::FixedDelta));
    } while (run());
}

TEST_F(KillTest, TakesNoWinThatWasSeen) {
    constexpr int LongestDelay = 40'000; // microseconds
    const char* setting = std::getenv("WARREN_KILLS");
    std::mt19937 random(1);
    for (int kills = setting ? std::atoi(setting) : 3; kills > 0; --kills) {
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directories(folder.Path());
        const pid_t winner = StartWinner();
        ASSERT_NE(winner, 0);
        const std::chrono::microseconds delay(random() % LongestDelay);
        std::this_thread::sleep_for(delay);
        ::kill(winner, SIGKILL);
        ::waitpid(winner, nullptr, 0);

        OpenFirstLevel();
        if (PlayScene()->LevelId() == "forest_1") {
            EXPECT_EQ(PlayScene()->Manager().gameState->goldIndexesFound.size(), 3u) << "the player sees his gold";
        }
        ASSERT_TRUE(WaitUntil([this] { return IsAllSent(); }));
        const auto answer = Await(app->Client<ZBPRemoteLevelManager>().PlayKingdomLevel("forest_1", nullptr));
        ASSERT_TRUE(answer.success);
        const UserLevelData& known = *answer.success->responseObject.userLevelData;
        EXPECT_FALSE(known.wonAt.empty()) << "killed after " << delay.count() << " microseconds";
        EXPECT_EQ(known.goldFoundMask, 7);
        EXPECT_EQ(known.plays, 1);
        Close();
    }
}

} // namespace
} // namespace warren
