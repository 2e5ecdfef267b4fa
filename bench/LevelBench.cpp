/*
 * Measures how long it takes to read a level's definition from the level, to write it as JSON and
 * to hash it. The three benchmarks share one level, which is loaded from a test file when first
 * asked for.
 */
#include "InProject.h"

#include "engine/Files.h"
#include "engine/RecordJson.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"

#include <benchmark/benchmark.h>

namespace warren {
namespace {

// A level of 15 x 15 tiles with 413 objects, which uses every setting that a level can store.
const Level& FullLevel() {
    static const Level Full = [] {
        std::string file;
        // The items are loaded first, and the file is only read if that succeeded. Both calls
        // return something true on failure.
        if (LocalBuilderItemManager::LoadShipped() || Files::Read(InProject("tests/level/levels/forest.json"), file))
            std::abort();
        return std::move(*FromJson<Level>(file));
    }();
    return Full;
}

void LevelFromJson(benchmark::State& state) {
    // Fetched before the loop, so that loading the file isn't measured.
    const Level& level = FullLevel();
    for (auto _ : state)
        benchmark::DoNotOptimize(level.LoadLevelDefinition());
}
BENCHMARK(LevelFromJson)->Unit(benchmark::kMicrosecond);

void LevelToJson(benchmark::State& state) {
    const auto definition = FullLevel().LoadLevelDefinition();
    for (auto _ : state)
        benchmark::DoNotOptimize((*definition)->ToJson());
}
BENCHMARK(LevelToJson)->Unit(benchmark::kMicrosecond);

void LevelHash(benchmark::State& state) {
    const auto definition = FullLevel().LoadLevelDefinition();
    for (auto _ : state)
        benchmark::DoNotOptimize((*definition)->GetHashCode());
}
BENCHMARK(LevelHash)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace warren
