#include "AllocationCount.h"
#include "MovingGrounds.h"

#include "engine/MainLoop.h"
#include "engine/Resources.h"
#include "level/LevelDefinition.h"
#include "level/LevelDrawing.h"
#include "level/LevelReading.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/GameWindow.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"
#include "presentation/background/EnvironmentBackground.h"
#include "presentation/tilesets/TilesetSystem.h"
#include "simulation/LevelEnvironment.h"

#include <benchmark/benchmark.h>
#include <cstdlib>
#include <functional>

namespace warren {
namespace {

constexpr int GridSize = 40;

// A level that consists of land only, with an object on every third tile.
std::shared_ptr<Level> LargeLevel() {
    if (LocalBuilderItemManager::LoadShipped()) // loads the items that the level uses; returns an error on failure
        std::abort();
    const std::string_view things = "ccgstGSbhl##";
    std::vector<std::string> rows(GridSize, std::string(GridSize, '.'));
    size_t next = 0;
    for (size_t y = 0; y < rows.size(); ++y) {
        for (size_t x = y % 3; x < rows.size(); x += 3)
            rows[y][x] = things[next++ % things.size()];
    }
    rows[20][20] = 'R';
    OrderedMap<std::string> legend;
    legend["c"] = "crate_wood";
    legend["g"] = "gold";
    legend["s"] = "saw_metal";
    legend["t"] = "tree";
    legend["G"] = "goat";
    legend["S"] = "spikes_metal";
    legend["b"] = "bomb";
    legend["h"] = "hole";
    legend["l"] = "lever_wood";
    auto level = std::make_shared<Level>();
    level->theme = Theme::Forest;
    level->StoreLevelDefinition(*DrawLevel(rows, legend));
    return level;
}

class ShownLevel {
public:
    explicit ShownLevel(const std::shared_ptr<Level>& level) {
        if (!window)
            std::abort();
        stage = std::make_unique<LevelStage>(game, *window->media);
        if (game.Load(level, {}))
            std::abort();
        stage->BeginLevel();
        view = game.GetScene().Find<LevelView>();
        for (int i = 0; i < 100; ++i)
            MainLoop(scene).RunFrame(MainLoop::FixedDelta);
    }

    Result<GameWindow> window = GameWindow::Open({.title = "Benchmark", .isOffscreen = true});
    Scene scene;
    LevelGame game{scene};
    std::unique_ptr<LevelStage> stage;
    LevelView* view = nullptr;
};

// The work of the CPU for one frame, without the graphics driver: animating, collecting and sorting all visible
// sprites. The argument is the number of visible rows.
void FrameOfLargeLevel(benchmark::State& state) {
    static ShownLevel shown(LargeLevel());
    const float rows = static_cast<float>(state.range(0));
    shown.view->view = {{20, 20}, rows / 2, 16.f / 9};
    DrawList list;
    size_t allocations = 0;
    for (auto _ : state) {
        allocations = AllocationCount();
        list.Clear();
        shown.view->LateUpdate();
        shown.view->Draw(list);
        list.Sort();
        allocations = AllocationCount() - allocations;
    }
    state.counters["pictures"] = static_cast<double>(list.Entries().size());
    state.counters["allocations"] = static_cast<double>(allocations);

    const RenderTexture target(320, 180);
    shown.window->renderer->SetTarget(&target);
    shown.window->renderer->TakeDrawCallCount();
    shown.window->renderer->Draw(list, shown.view->view);
    state.counters["drawCalls"] = shown.window->renderer->TakeDrawCallCount();
}
BENCHMARK(FrameOfLargeLevel)->Arg(10)->Arg(40)->Unit(benchmark::kMicrosecond);

// The first frame of a level that ships with the game. Most of its sprites belong to the liquid around the level.
void FrameOfShippedLevel(benchmark::State& state, const char* file) {
    ShownLevel shown(std::make_shared<Level>(*ReadLevelFile(Resources::Folder() / "levels" / file)));
    DrawBuffer stillGround;
    shown.view->GetComponent<TilesetSystem>()->KeepStillGroundIn(stillGround);
    shown.view->view = {shown.game.Environment().Definition().gridSize.ToVector2() * 0.5f, 5, 16.f / 9};
    DrawList list;
    for (auto _ : state) {
        list.Clear();
        shown.view->LateUpdate();
        shown.view->Draw(list);
        list.Sort();
    }
    state.counters["pictures"] = static_cast<double>(list.Entries().size());
}
BENCHMARK_CAPTURE(FrameOfShippedLevel, Garden, "01_hop_to_it.json")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfShippedLevel, Graveyard, "06_mind_the_teeth.json")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameOfShippedLevel, Winterland, "12_boxing_day.json")->Unit(benchmark::kMicrosecond);

// Measures whole frames that show ten rows in the middle of a level. `beforeFrame` isn't measured.
void RunFrames(benchmark::State& state, ShownLevel& shown, const std::function<void()>& beforeFrame) {
    DrawBuffer stillGround;
    shown.view->GetComponent<TilesetSystem>()->KeepStillGroundIn(stillGround);
    shown.view->view = {shown.game.Environment().Definition().gridSize.ToVector2() * 0.5f, 5, 16.f / 9};
    DrawList list;
    MainLoop loop(shown.scene);
    loop.draw = [&] {
        list.Clear();
        shown.view->Draw(list);
        list.Sort();
    };
    for (auto _ : state) {
        state.PauseTiming();
        beforeFrame();
        state.ResumeTiming();
        loop.RunFrame(0);
    }
}

// The argument is the level's width and height. Entities outside the view should cost almost nothing.
void FrameOfMovingGrounds(benchmark::State& state) {
    ShownLevel shown(MakeLevelOfMovingGrounds(static_cast<int>(state.range(0))));
    RunFrames(state, shown, [&] { shown.scene.FixedStep(); });
}
BENCHMARK(FrameOfMovingGrounds)->Arg(32)->Arg(64)->Arg(128)->Unit(benchmark::kMicrosecond);

// Adds and removes an entity before each frame, as happens when an arrow is shot. With the argument 0, nothing is
// added, for comparison.
void FrameAfterSomethingCameAndWent(benchmark::State& state) {
    ShownLevel shown(LargeLevel());
    LevelEnvironment& environment = shown.game.Environment();
    RunFrames(state, shown, [&] {
        if (state.range(0) != 0)
            environment.RemoveEntity(*environment.AddLevelEntity("gold", {20, 20}));
    });
}
BENCHMARK(FrameAfterSomethingCameAndWent)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace warren
