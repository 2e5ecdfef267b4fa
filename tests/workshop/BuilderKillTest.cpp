// Starts the game and its backend in another process, which builds a level, and kills that process at a random moment.
// WARREN_KILLS sets how often.

#include "BuilderSceneFixture.h"
#include "SecondProcess.h"

#include "builder/operations/PlaceOperation.h"
#include "level/LocalBuilderItemManager.h"

#include <cstdlib>
#include <random>

namespace warren {
namespace {

// The builder saves after edits 1, 5, 9 and so on, so a kill can hit it during a save as well as
// between two saves.
constexpr int EditsPerSave = 4;

// Used on both sides: the second process builds with it, and the test that kills that process
// resumes the level from the same folder.
struct BuilderKillTest : BuilderSceneFixture {
    void Build(int count) {
        const TileObjectPtr crate = LocalBuilderItemManager::GetTileObject("crate_wood");
        // Fills rows of 15 cells, so 17 becomes {2, 1}. No two edits share a cell, which makes the
        // number of crates equal to the number of edits.
        crate->startCoordinate = {count % 15, count / 15};
        Builder().Manager().Do(std::make_unique<PlaceOperation>(*crate));
    }

    int CountCrates() { return Builder().Manager().EntityCount("crate_wood"); }

    // Restarts the game and restores the edits that it offers.
    void ResumeBuilding() {
        Start();
        ASSERT_TRUE(WaitUntil([this] { return Visit(); })) << Message();
        if (!IsBuilding()) // without unsaved edits, the game opens the validation scene
            (void)app->Builder()->BuildLevel(Visit()->level->id);
        ASSERT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Message();
        RunTicks(20);
        if (const Modal* offer = Builder().Modals().DisplayedModal())
            Click(offer->ActionButton());
    }
};

// GoogleTest skips tests with this prefix in normal runs. The other test starts it by name in the
// second process. The loop has no end of its own; it runs until the process is killed or Say
// fails.
TEST_F(BuilderKillTest, DISABLED_Builder) {
    ASSERT_TRUE(SecondProcess::Begin());
    OpenNewLevel();
    for (int count = 0;; ++count) {
        Build(count);
        // Reported only after the edit is done, so the listener never counts an edit that hasn't
        // happened.
        ASSERT_TRUE(SecondProcess::Say());
        if (count % EditsPerSave == 0)
            NavBar().saveButton->Click();
        for (int frame = 0; frame < 3; ++frame) {
            RunTicks(1);
            std::this_thread::sleep_for(std::chrono::duration<float>(MainLoop::FixedDelta));
        }
    }
}

TEST_F(BuilderKillTest, LosesAtMostTheLastEdit) {
    constexpr int MostEdits = 12;
    constexpr int LongestDelay = 100'000; // microseconds
    const char* setting = std::getenv("WARREN_KILLS");
    // The fixed seed repeats the same edit counts and delays in each run.
    std::mt19937 random(1);
    for (int kills = setting ? std::atoi(setting) : 2; kills > 0; --kills) {
        std::filesystem::remove_all(folder.Path());
        std::filesystem::create_directories(folder.Path());
        SecondProcess builder("BuilderKillTest.DISABLED_Builder", folder.Path());
        int edits = 0;
        for (const int heard = 1 + static_cast<int>(random() % MostEdits); edits < heard; ++edits)
            ASSERT_TRUE(builder.Hear());
        const std::chrono::microseconds delay(random() % LongestDelay);
        std::this_thread::sleep_for(delay);
        builder.Kill();
        // Counts the reports that were sent before the kill but not yet read. Without them,
        // `edits` would be too low for the upper limit below. With 7 reported edits, 6 or 7 crates
        // are accepted.
        while (builder.Hear())
            ++edits;

        ASSERT_NO_FATAL_FAILURE(ResumeBuilding());
        EXPECT_GE(CountCrates(), edits - 1) << delay.count() << " microseconds after an edit";
        EXPECT_LE(CountCrates(), edits);
        Close();
    }
}

} // namespace
} // namespace warren
