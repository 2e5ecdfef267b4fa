// Plays level files in a window, by device events.

#include "AuthorsMoves.h"
#include "GraphicsDriver.h"
#include "InProject.h"

#include "backend/accounts/UserPreferences.h"
#include "engine/Preferences.h"
#include "presentation/LevelView.h"
#include "presentation/messages/FirstHints.h"
#include "presentation/messages/LevelMessages.h"
#include "shell/Program.h"
#include "shell/levels/LevelFilePlay.h"

#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "engine/Resources.h"
#include "simulation/LevelEnvironment.h"

#include <SDL2/SDL.h>
#include <cstdlib>
#include <gtest/gtest.h>

namespace warren {
namespace {

const Window::Options SmallWindow = {.title = "Test", .width = 160, .height = 90, .isOffscreen = true};

// The program is declared before the play that is opened on it. Members are destroyed in reverse
// order, so the play is gone before its program.
struct LevelFilePlayTest : testing::Test {
    std::unique_ptr<Program> program;
    std::unique_ptr<LevelFilePlay> play;

    void SetUp() override {
        auto opened = Program::Open(SmallWindow);
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        KeepGraphicsDriverLoaded();
    }

    // A failed ASSERT leaves this helper but not the test that called it, and play then keeps its
    // former value.
    void Open(std::vector<std::filesystem::path> files) {
        auto opened = LevelFilePlay::Open(*program, std::move(files));
        ASSERT_TRUE(opened) << opened.Error();
        play = std::move(*opened);
    }

    // Each call advances the game by the same fixed step, whatever the real time, so the tick
    // counts in these tests mean the same on a slow machine. The result is false once the window
    // was closed.
    bool RunTick() { return program->RunFrame(MainLoop::FixedDelta); }

    // Repeats the author's moves until the next level starts.
    void Win() {
        // Level and index are taken before the first move. Once the level is won, the game already
        // shows the next one, and the old index is what the stop condition compares with.
        const auto level = play->Game().Environment().gameState->level;
        const size_t index = play->FileIndex();
        EXPECT_TRUE(PlayLikeItsAuthor(
            play->Game(), *level->validation->replay->GetReplay(), [this] { return RunTick(); },
            [&] { return play->FileIndex() != index; }))
            << level->name << " was not won";
    }
};

// The first five levels of each theme. ShippedLevelsTest plays all levels, without a window.
struct LevelFilesOfTheme : LevelFilePlayTest, testing::WithParamInterface<std::string> {};

TEST_P(LevelFilesOfTheme, LeadsFromLevelToLevel) {
    std::vector<std::filesystem::path> files;
    for (const std::string& name : Resources::List("levels", ".json")) {
        std::string json;
        // Read reports an error by a result that is true, therefore success is checked with
        // ASSERT_FALSE.
        ASSERT_FALSE(Resources::Read(name, json));
        if (ThemeExtensions::ToAssetName(FromJson<Level>(json)->theme) == GetParam())
            files.push_back(*Resources::PathOf(name));
    }
    // With fewer than five files, the resize below would fill the list up with empty paths.
    ASSERT_GE(files.size(), 5u);
    files.resize(5);
    Open(files);
    // The loop ends at the first failure, because a level that was not won keeps the following
    // ones from starting.
    for (size_t i = 0; i < files.size() && !HasFailure(); ++i) {
        EXPECT_EQ(play->FileIndex(), i);
        Win();
    }
    // After the last file the game starts again with the first: five wins lead through the indices
    // 0, 1, 2, 3, 4 and back to 0.
    EXPECT_EQ(play->FileIndex(), 0u);
}

INSTANTIATE_TEST_SUITE_P(All, LevelFilesOfTheme, testing::Values("forest", "hell", "snow"),
                         [](const auto& info) { return info.param; });

TEST_F(LevelFilePlayTest, HintKeyReplaysTheRoundOfTheFile) {
    Open({InProject("content/levels/01_hop_to_it.json"), InProject("content/levels/02_crate_expectations.json")});
    const HintModule& hint = play->Game().Manager().hintModule;
    // Press and release each get a tick of their own, so the game sees the key go up before the
    // next press.
    const auto press = [this](SDL_Scancode key) {
        PushKey(key, true);
        RunTick();
        PushKey(key, false);
        RunTick();
    };
    press(SDL_SCANCODE_H);
    EXPECT_TRUE(hint.IsActive());
    press(SDL_SCANCODE_H);
    EXPECT_FALSE(hint.IsActive()) << "pressing the key again must end the hint";

    // The third press starts the hint afresh, and this time it may play to its end.
    press(SDL_SCANCODE_H);
    // Limits the loop, so that a hint that gets stuck fails the test instead of hanging it.
    constexpr int Patience = 5000;
    for (int tick = 0; tick < Patience && play->FileIndex() == 0; ++tick)
        RunTick();
    EXPECT_EQ(play->FileIndex(), 1u) << "the hint must lead to the exit";
    EXPECT_FALSE(hint.IsActive());
}

TEST_F(LevelFilePlayTest, SkipsDamagedLevel) {
    const auto folder = std::filesystem::temp_directory_path() / ("warren_" + std::to_string(std::rand()));
    const auto damaged = folder / "damaged.json";
    // The file itself is readable JSON with a valid grid size. The damage is one layer deeper, in
    // the text of jsonDefinition, where the tiles are a number.
    ASSERT_FALSE(Files::Write(damaged, R"({"gridSize": {"x": 5, "y": 5}, "jsonDefinition": "{\"tiles\": 7}"})"));
    Open({damaged, InProject("content/levels/01_hop_to_it.json")});
    // The damaged file keeps its index 0, so the index counts the files as they were given.
    EXPECT_EQ(play->FileIndex(), 1u);
    EXPECT_TRUE(RunTick());

    play.reset();
    // No other level is left to go on to, so opening must fail as a whole.
    EXPECT_FALSE(LevelFilePlay::Open(*program, {damaged}));
    std::filesystem::remove_all(folder);
}

TEST_F(LevelFilePlayTest, CanBeClosedAtAnyTime) {
    // Closes the window before the first tick, right after it, and in the middle of the level. All
    // rounds use the same program, so it must also be able to play again after it was told to
    // quit.
    for (const int ticks : {0, 1, 40}) {
        Open({InProject("content/levels/01_hop_to_it.json")});
        for (int i = 0; i < ticks; ++i)
            ASSERT_TRUE(RunTick());
        SDL_Event event = EventOf(SDL_QUIT);
        SDL_PushEvent(&event);
        EXPECT_FALSE(RunTick());
        play.reset();
    }
}

} // namespace
} // namespace warren
