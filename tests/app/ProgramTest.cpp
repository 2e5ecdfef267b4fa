/*
 * Runs a Program in a small offscreen window, one frame at a time, and checks how it passes input
 * to its layers, draws them and closes. The Sheet layers of a test write their calls into one
 * shared Log, so that its order shows the order in which the program served them. Pushed key
 * events wait in SDL's queue until the next RunFrame. The layers live on the test's stack, so each
 * test removes them before they go out of scope.
 */
#include "GraphicsDriver.h"
#include "PushedEvents.h"

#include "shell/FramePace.h"
#include "shell/Layer.h"
#include "shell/Program.h"
#include "shell/TerminationSignals.h"

#include <SDL2/SDL.h>
#include <csignal>
#include <gtest/gtest.h>

namespace warren {
namespace {

using Log = std::vector<std::string>;

struct Sheet : Layer {
    Log& log;
    std::string name;
    // Claiming this key keeps it from the layers below. SDL_SCANCODE_UNKNOWN matches none of the
    // keys pushed here, so such a sheet lets them through.
    SDL_Scancode wanted;
    bool isSpaceDown = false;

    Sheet(Log& writes, std::string sheetName, SDL_Scancode key)
        : log(writes), name(std::move(sheetName)), wanted(key) {}

    bool HandleEvent(const SDL_Event& event) override {
        // Releases are neither logged nor claimed.
        if (event.type != SDL_KEYDOWN)
            return false;
        log.push_back(name + " hears");
        return event.key.keysym.scancode == wanted;
    }
    void ReadDevices(const InputDevices& devices) override { isSpaceDown = devices.Keys().IsDown(Key::Space); }
    void Arrange(float) override { log.push_back(name + " arranges"); }
    void Draw(Renderer&, const RenderTexture*, int, int) override { log.push_back(name + " draws"); }
};

struct ProgramTest : testing::Test {
    std::unique_ptr<Program> program;

    void SetUp() override {
        auto opened = Program::Open({.title = "Test", .width = 160, .height = 90, .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        program = std::move(*opened);
        KeepGraphicsDriverLoaded();
        program->RunFrame(0);
    }
};

TEST_F(ProgramTest, FrontLayerGetsInputFirstAndIsDrawnLast) {
    Log log;
    Sheet level(log, "level", SDL_SCANCODE_UNKNOWN);
    Sheet menu(log, "menu", SDL_SCANCODE_SPACE);
    program->Add(level);
    program->Add(menu);
    PushKey(SDL_SCANCODE_SPACE, true);
    program->RunFrame(0);
    EXPECT_EQ(log, (Log{"menu hears", "level arranges", "menu arranges", "level draws", "menu draws"}));
    // The menu claimed the press, so the level sees the key as up although the device itself
    // reports it as down.
    EXPECT_FALSE(level.isSpaceDown);
    EXPECT_TRUE(program->Devices().Keys().IsDown(Key::Space));
    PushKey(SDL_SCANCODE_SPACE, false);
    program->RunFrame(0);

    // If a menu opens while a key is held, the layers below it must still see the key's release.
    menu.wanted = SDL_SCANCODE_UNKNOWN;
    PushKey(SDL_SCANCODE_SPACE, true);
    program->RunFrame(0);
    EXPECT_TRUE(level.isSpaceDown);
    menu.wanted = SDL_SCANCODE_SPACE;
    PushKey(SDL_SCANCODE_SPACE, false);
    program->RunFrame(0);
    EXPECT_FALSE(level.isSpaceDown);

    program->Remove(menu);
    program->Remove(level);
}

TEST_F(ProgramTest, TerminationSignalClosesTheGame) {
    const TerminationSignals terminationSignals(*program);
    EXPECT_TRUE(program->RunFrame(0));
    // The handler must be installed by now, because SIGTERM would otherwise end the test process.
    // The next frame then reports the end by returning false.
    std::raise(SIGTERM);
    EXPECT_FALSE(program->RunFrame(0));
}

TEST_F(ProgramTest, MinimizedWindowDrawsNothingButTimePasses) {
    Log log;
    Sheet level(log, "level", SDL_SCANCODE_UNKNOWN);
    program->Add(level);
    SDL_MinimizeWindow(SDL_GetWindowFromID(1));
    if (!program->GetWindow().IsMinimized())
        GTEST_SKIP() << "this driver can't minimize";
    program->RunFrame(0.5f);
    EXPECT_EQ(log, Log{"level arranges"});
    program->Remove(level);
}

TEST(FramePace, FramesAreNeverShorterThanThoseOfTheDisplay) {
    FramePace pace;
    float seconds = 0;
    for (int frame = 0; frame < 10; ++frame)
        seconds += pace.AwaitNextFrame(0.01f);
    // Ten frames of 0.01 s take about 0.1 s, so the bound leaves a fifth of that as tolerance.
    EXPECT_GE(seconds, 0.08f);
}

} // namespace
} // namespace warren
