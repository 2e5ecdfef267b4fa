// Measures a tick, a reset and the creation of a busy level: 15 x 15 tiles, with about 60 active entities.

#include "AllocationCount.h"
#include "MovingGrounds.h"

#include "level/LevelDrawing.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

using namespace warren;

namespace {

// The symbols of the drawing in BusyLevel, created on first use. Symbols that are missing here,
// such as `#`, `.`, `R` and `E`, are left to DrawLevel.
const OrderedMap<std::string>& Legend() {
    static const OrderedMap<std::string> Names = [] {
        OrderedMap<std::string> names;
        const std::pair<const char*, const char*> entries[] = {
            {"g", "goat"},
            {"s", "snowman"},
            {"w", "saw_metal"},
            {"o", "saw_rotating_metal"},
            {"p", "piston"},
            {"t", "turret_metal_arrow"},
            {"c", "crate_wood"},
            {"k", "spikes_metal"},
            {"b", "bomb"},
            {"l", "lever_metal"},
            {"x", "plate_metal"},
            {"*", "gold"},
            {"f", "element_pit_fire"},
            {"i", "ground_ice"},
            {"m", "ground"},
        };
        for (const auto& [symbol, name] : entries)
            names[symbol] = name;
        return names;
    }();
    return Names;
}

// A level with many active entities. Walls separate the enemies from their targets, so that the round doesn't end
// during the measurement.
std::shared_ptr<Level> BusyLevel() {
    if (LocalBuilderItemManager::LoadShipped()) // loads the items that the level uses; returns an error on failure
        std::abort();
    // The first line is the northernmost row, y = 14, and the last one is y = 0.
    const auto definition = DrawLevel(
        {
            "R#wwwwww#oooo.#",
            ".#......#.....#",
            "##wwwwww#..o..#",
            "t.......#.....#",
            "t......c#.oo..#",
            "t......c#######",
            "t......c#p.p.p.",
            "#########......",
            "ggg#sss##p.p.p.",
            "...#...##......",
            "ggg#sss##kkkkkk",
            "#########kkkkkk",
            "wwwwwww#iiii*xx",
            ".......#iiiiflx",
            "wwwwwww#bbcc.lE",
        },
        Legend());
    // Makes all saws move by one tile. Those in the top row go down, because there is no row above
    // y = 14, and the others go up. The objects are changed in place, so this has to happen before
    // the definition is stored in the level.
    for (const auto& found : definition->TileObjects(false)) {
        if (found.object->IsObstacleType(ObstacleType::Saw))
            found.object->positionalMovement =
                PositionalMovement(Coordinate(0, found.object->startCoordinate.y == 14 ? -1 : 1));
    }
    auto level = std::make_shared<Level>();
    level->theme = Theme::Forest;
    level->StoreLevelDefinition(*definition);
    return level;
}

void TickBusyLevel(benchmark::State& state) {
    Scene scene;
    LevelGame game{scene};
    // The fixed seed makes runs comparable, as each one starts from the same random state.
    if (const auto failure = game.Load(BusyLevel(), {.randomSeed = 1}))
        return state.SkipWithError(failure->message.c_str());
    // Ticks until the game accepts the first move. South is free, whereas a wall stands to the
    // right of the rabbit.
    while (!game.Move(Direction::South))
        game.Tick();
    // Lets the level run for a while, so that one-time work at its start is neither timed nor
    // counted as allocations.
    for (int i = 0; i < 1000; ++i)
        game.Tick();

    const auto before = AllocationCount();
    for (auto _ : state)
        game.Tick();
    // Divided by the number of iterations, so this is the average per tick.
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(AllocationCount() - before), benchmark::Counter::kAvgIterations);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(TickBusyLevel);

void ResetBusyLevel(benchmark::State& state) {
    Scene scene;
    LevelGame game{scene};
    if (const auto failure = game.Load(BusyLevel(), {.randomSeed = 1}))
        return state.SkipWithError(failure->message.c_str());
    // The level is loaded only once. Each iteration resets the same game with the same seed, so
    // the work doesn't vary.
    for (auto _ : state)
        game.Manager().ResetEnvironment({.randomSeed = 1});
}
BENCHMARK(ResetBusyLevel)->Unit(benchmark::kMillisecond);

void BuildBusyLevelFromJson(benchmark::State& state) {
    // Made once outside the loop, because only loading it into a game is of interest.
    const auto level = BusyLevel();
    for (auto _ : state) {
        state.PauseTiming();
        Scene scene;
        // On the heap, so that the game can be destroyed before the end of the loop's body.
        auto game = std::make_unique<LevelGame>(scene);
        state.ResumeTiming();
        benchmark::DoNotOptimize(game->Load(level, {.randomSeed = 1}));
        state.PauseTiming();
        // Destroys the game while the clock is stopped, and before the scene that it was created
        // with.
        game.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(BuildBusyLevelFromJson)->Unit(benchmark::kMillisecond);

// The argument is the level's width and height. Four times as many tiles should take four times as long.
void TickMovingGrounds(benchmark::State& state) {
    Scene scene;
    LevelGame game{scene};
    if (const auto failure = game.Load(MakeLevelOfMovingGrounds(static_cast<int>(state.range(0))), {.randomSeed = 1}))
        return state.SkipWithError(failure->message.c_str());
    // As in TickBusyLevel, the first ticks aren't measured. No move is needed here, so the rabbit
    // stays in its row, where nothing moves.
    for (int i = 0; i < 100; ++i)
        game.Tick();
    for (auto _ : state)
        game.Tick();
}
BENCHMARK(TickMovingGrounds)->Arg(32)->Arg(64)->Arg(128)->Unit(benchmark::kMicrosecond);

// Measures how the time for a reset grows with the level. From one argument to the next the side
// doubles, so the level has four times as many cells: 1024, 4096 and 16,384.
void ResetMovingGrounds(benchmark::State& state) {
    Scene scene;
    LevelGame game{scene};
    if (const auto failure = game.Load(MakeLevelOfMovingGrounds(static_cast<int>(state.range(0))), {.randomSeed = 1}))
        return state.SkipWithError(failure->message.c_str());
    for (auto _ : state)
        game.Manager().ResetEnvironment({.randomSeed = 1});
}
BENCHMARK(ResetMovingGrounds)->Arg(32)->Arg(64)->Arg(128)->Unit(benchmark::kMillisecond);

} // namespace
