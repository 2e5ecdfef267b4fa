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

// Land from edge to edge, with something on every third cell.
std::shared_ptr<Level> LargeLevel() {
    if (LocalBuilderItemManager::LoadShipped()) // in which its things are looked up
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

// What the processor does for a frame before the graphics driver has it: animating, collecting and sorting all that is
// seen. The argument is the number of rows on the screen.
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

// The first picture of a level that ships, with the liquid around it: its edge is where most is drawn that isn't the
// level.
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

// Whole frames of ten rows in the middle of a level, and before each something that isn't measured.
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

// The argument is the side of the level: what is out of sight should cost next to nothing.
void FrameOfMovingGrounds(benchmark::State& state) {
    ShownLevel shown(MakeLevelOfMovingGrounds(static_cast<int>(state.range(0))));
    RunFrames(state, shown, [&] { shown.scene.FixedStep(); });
}
BENCHMARK(FrameOfMovingGrounds)->Arg(32)->Arg(64)->Arg(128)->Unit(benchmark::kMicrosecond);

// As with each arrow that flies. The argument says whether anything came.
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
