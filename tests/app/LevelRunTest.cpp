// The game as its player has it: a window, events of devices, and what follows from them.

#include "GraphicsDriver.h"

#include "app/LevelRun.h"
#include "app/Program.h"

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

// Puts the event into SDL's queue, where it waits until the next tick reads it. Just the scancode
// is filled in; the key's symbol stays zero.
void PushKey(SDL_Scancode key, bool isDown) {
    SDL_Event event{};
    event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.state = isDown ? SDL_PRESSED : SDL_RELEASED;
    event.key.keysym.scancode = key;
    SDL_PushEvent(&event);
}

// West shares the default branch with values that are no way to go, such as None, so callers must
// pass one of the four real directions.
SDL_Scancode ArrowFor(Direction direction) {
    switch (direction) {
    case Direction::North:
        return SDL_SCANCODE_UP;
    case Direction::East:
        return SDL_SCANCODE_RIGHT;
    case Direction::South:
        return SDL_SCANCODE_DOWN;
    default:
        return SDL_SCANCODE_LEFT;
    }
}

// The run is opened on the program and therefore declared after it, so that it is destroyed first.
struct LevelRunTest : testing::Test {
    std::unique_ptr<Program> program;
    std::unique_ptr<LevelRun> run;

    void SetUp() override {
        auto opened = Program::Open(SmallWindow);
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        KeepGraphicsDriverLoaded();
    }

    void Open(std::vector<std::filesystem::path> files = {}) {
        auto opened = LevelRun::Open(*program, std::move(files));
        ASSERT_TRUE(opened) << opened.Error();
        run = std::move(*opened);
    }

    // Runs one fixed step, independent of real time, and returns false as soon as the program has
    // been closed.
    bool RunTick() { return program->RunFrame(MainLoop::FixedDelta); }

    // Presses the keys when the recorded player did, until another level begins.
    void PlayLikeItsAuthor() {
        const LevelEnvironment& environment = run->Game().Environment();
        // Kept for the message at the end, when the environment may already hold the next level.
        const auto level = environment.gameState->level;
        const size_t index = run->LevelIndex();
        const Replay& replay = *level->validation->replay->GetReplay();
        size_t next = 0;
        // A replay that no longer wins would otherwise keep the loop running forever.
        constexpr int MostTicks = 5000;
        for (int tick = 0; tick < MostTicks && run->LevelIndex() == index; ++tick) {
            // A key is read at the end of one tick, and the move made in the next.
            if (next < replay.inputs.size() && environment.gameplayTick == replay.inputs[next].tick - 2) {
                const SDL_Scancode key = ArrowFor(replay.inputs[next++].direction);
                PushKey(key, true);
                ASSERT_TRUE(RunTick());
                // The release is queued after the tick and read in the following one. With moves
                // in ticks 10 and 11, tick 10 reads the release of the first key and then the
                // press of the second.
                PushKey(key, false);
            } else {
                ASSERT_TRUE(RunTick());
            }
        }
        // The loop ends by a new level or by the limit, and the index tells which it was.
        EXPECT_NE(run->LevelIndex(), index) << level->name << " was not won";
    }
};

// Five levels at a time, so that they can be played side by side.
struct LevelRunThroughTheme : LevelRunTest, testing::WithParamInterface<std::string> {};

TEST_P(LevelRunThroughTheme, LeadsFromLevelToLevel) {
    std::vector<std::filesystem::path> files;
    for (const std::string& name : Resources::List("levels", ".json")) {
        std::string json;
        ASSERT_FALSE(Resources::Read(name, json));
        if (ThemeExtensions::ToAssetName(FromJson<Level>(json)->theme) == GetParam())
            files.push_back(*Resources::PathOf(name));
    }
    // The number is exact: a sixth forest level among the resources stops the test here.
    ASSERT_EQ(files.size(), 5u);
    Open(files);
    for (size_t i = 0; i < files.size() && !HasFailure(); ++i) {
        EXPECT_EQ(run->LevelIndex(), i);
        PlayLikeItsAuthor();
    }
    // The fifth win leads from index 4 back to the first level.
    EXPECT_EQ(run->LevelIndex(), 0u);
}

// The last argument names each case after its theme instead of its number, so a failure shows
// which theme it was.
INSTANTIATE_TEST_SUITE_P(All, LevelRunThroughTheme, testing::Values("forest", "hell", "snow"),
                         [](const auto& info) { return info.param; });

TEST_F(LevelRunTest, LeavesOutADamagedLevel) {
    const auto folder = std::filesystem::temp_directory_path() / ("warren_" + std::to_string(std::rand()));
    const auto damaged = folder / "damaged.json";
    // The outer JSON can be read, and the definition inside it can too, but its tiles are a number
    // where tiles should be.
    ASSERT_FALSE(Files::Write(damaged, R"({"gridSize": {"x": 5, "y": 5}, "jsonDefinition": "{\"tiles\": 7}"})"));
    // WARREN_ROOT is joined with the path by the compiler, so it must be defined as a string
    // literal.
    Open({damaged, WARREN_ROOT "/content/levels/01_hop_to_it.json"});
    // The first file was passed over, yet still counts, so the playable one has index 1.
    EXPECT_EQ(run->LevelIndex(), 1u);
    EXPECT_TRUE(RunTick());

    // Ends the first run before another is opened on the same program. With the damaged file alone
    // there is nothing to play, and Open must report that.
    run.reset();
    EXPECT_FALSE(LevelRun::Open(*program, {damaged}));
    std::filesystem::remove_all(folder);
}

TEST_F(LevelRunTest, EndsWheneverItIsClosed) {
    // Zero ticks closes the window before the level has run at all. Every round after the first
    // also shows that the program can be used again after a quit.
    for (const int ticks : {0, 1, 40}) {
        Open({WARREN_ROOT "/content/levels/01_hop_to_it.json"});
        for (int i = 0; i < ticks; ++i)
            ASSERT_TRUE(RunTick());
        SDL_Event event{};
        event.type = SDL_QUIT;
        SDL_PushEvent(&event);
        EXPECT_FALSE(RunTick());
        run.reset();
    }
}

} // namespace
} // namespace warren
