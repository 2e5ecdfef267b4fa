#include "builder/BuilderManager.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/TileOperations.h"
#include "level/LevelFactory.h"
#include "level/LocalBuilderItemManager.h"
#include "play/LevelGame.h"

#include <benchmark/benchmark.h>

#include <optional>

namespace warren {
namespace {

// A level of 30 x 30 cells in which something stands everywhere.
struct FullBuilder {
    Scene scene;
    LevelGame game{scene};
    BuilderContext context;
    std::optional<BuilderManager> manager;

    FullBuilder() {
        Random random(1);
        context.level = std::make_shared<Level>(LevelFactory::TemplateLevel(random, 30, Theme::Forest));
        context.definition = std::move(*context.level->LoadLevelDefinition());
        manager.emplace(context, game, 1);
        manager->BuildEntities();

        constexpr std::string_view Names[] = {"crate_stone", "wall_wood", "key_metal", "spikes_wood", "saw_wood"};
        BuilderManager::Gesture gesture = manager->Begin();
        for (int32_t cell = 0; cell < 900; ++cell) {
            PlaceOperation place(*Make(Names[cell % std::size(Names)], {cell % 30, cell / 30}));
            place.Apply(manager->GetEditedLevel());
        }
        gesture.Commit("");
    }

    static TileObjectPtr Make(std::string_view name, Coordinate cell) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        object->startCoordinate = cell;
        return object;
    }
};

// With the entities, and the step in the history.
void BuilderEdit(benchmark::State& state) {
    FullBuilder builder;
    const TileObjectPtr objects[] = {FullBuilder::Make("crate_wood", {12, 12}), FullBuilder::Make("goat", {12, 12})};
    size_t i = 0;
    for (auto _ : state)
        builder.manager->Do(std::make_unique<PlaceOperation>(*objects[++i % 2]));
}
BENCHMARK(BuilderEdit)->Unit(benchmark::kMicrosecond);

void BuilderUndo(benchmark::State& state) {
    FullBuilder builder;
    builder.manager->Do(std::make_unique<PlaceOperation>(*FullBuilder::Make("goat", {12, 12})));
    for (auto _ : state) {
        builder.manager->Undo();
        builder.manager->Redo();
    }
}
BENCHMARK(BuilderUndo)->Unit(benchmark::kMicrosecond);

// A rectangle of all tiles that is dragged by one cell: what a frame has to do.
void BuilderMoveAllTiles(benchmark::State& state) {
    FullBuilder builder;
    BuilderManager& manager = *builder.manager;
    std::vector<Tile> tiles;
    std::vector<Coordinate> cells;
    for (const auto& tile : manager.Definition().Tiles()) {
        tiles.push_back(*tile);
        cells.push_back(tile->coordinate);
    }
    for (Tile& tile : tiles)
        tile.coordinate = tile.coordinate + Coordinate(1, 0);

    BuilderManager::Gesture gesture = manager.Begin();
    ReplaceTilesOperation move(cells, tiles);
    for (auto _ : state) {
        gesture.Restart();
        gesture.Apply(move);
        state.PauseTiming();
        gesture.Restart();
        manager.ShowChanges();
        state.ResumeTiming();
    }
}
BENCHMARK(BuilderMoveAllTiles)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace warren
