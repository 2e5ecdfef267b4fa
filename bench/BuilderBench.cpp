/*
 * Measures the CPU's work for frames of the level builder: when nothing changes, after an edit,
 * and while all tiles are dragged. Each benchmark creates a FullBuilder, whose constructor opens
 * an offscreen window, places 900 objects and draws once, all before the timed loop starts. Draw
 * collects and sorts the pictures in a list that isn't passed on to a renderer.
 */
#include "builder/BuilderManager.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/tools/TilesMover.h"
#include "level/LevelFactory.h"
#include "level/LocalBuilderItemManager.h"
#include "presentation/GameWindow.h"
#include "presentation/LevelStage.h"
#include "presentation/LevelView.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <optional>

namespace warren {
namespace {

// A level of 30 x 30 tiles with an object on each, opened in the builder.
class FullBuilder {
public:
    FullBuilder() {
        if (!window)
            std::abort();
        stage = std::make_unique<LevelStage>(game, *window->media);
        Random random(1);
        auto level = std::make_shared<Level>(LevelFactory::TemplateLevel(random, 30, Theme::Forest));
        // Has to be taken out of the level before the next line moves the level into the context.
        auto definition = std::move(*level->LoadLevelDefinition());
        context.emplace(std::move(level), std::move(definition));
        manager.emplace(*context, game, 1);
        manager->BuildEntities();
        stage->BeginLevel();

        constexpr std::string_view Names[] = {"crate_stone", "wall_wood", "key_metal", "spikes_wood", "saw_wood"};
        // All 900 placements belong to one gesture that is committed once, instead of going
        // through `Do` one by one as in BuilderEdit.
        BuilderManager::Gesture gesture = manager->Begin();
        for (int32_t cell = 0; cell < 900; ++cell) {
            // Cell 61 becomes {1, 2} and gets "wall_wood". As 30 is a multiple of 5, each column
            // holds a single kind.
            PlaceOperation place(*Make(Names[cell % std::size(Names)], {cell % 30, cell / 30}));
            place.Apply(manager->GetEditedLevel());
        }
        gesture.Commit("");
        Draw();
    }

    // Does the CPU's work for drawing one frame, without the graphics driver.
    void Draw() {
        // Centered on the level, with half of the visible height, so that all 30 rows are in view.
        stage->GetView().view = {{15, 15}, 15, 16.f / 9};
        _pictures.Clear();
        stage->GetView().LateUpdate();
        stage->GetView().Draw(_pictures);
        _pictures.Sort();
    }

    static TileObjectPtr Make(std::string_view name, Coordinate cell) {
        const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name);
        object->startCoordinate = cell;
        return object;
    }

    // The order of these members matters. They are destroyed from the bottom up, so the manager
    // goes before the context it was made from, and the window goes after the stage that uses its
    // media.
    Result<GameWindow> window = GameWindow::Open({.title = "Benchmark", .isOffscreen = true});
    Scene scene;
    LevelGame game{scene};
    std::unique_ptr<LevelStage> stage;
    std::optional<BuilderContext> context;
    std::optional<BuilderManager> manager;

private:
    DrawList _pictures;
};

void BuilderFrame(benchmark::State& state) {
    FullBuilder builder;
    for (auto _ : state)
        builder.Draw();
}
BENCHMARK(BuilderFrame)->Unit(benchmark::kMicrosecond);

// Replaces an object, which adds an undo step, and draws the next frame.
void BuilderEdit(benchmark::State& state) {
    FullBuilder builder;
    const TileObjectPtr objects[] = {FullBuilder::Make("crate_wood", {12, 12}), FullBuilder::Make("goat", {12, 12})};
    size_t i = 0;
    for (auto _ : state) {
        // Alternates between the goat and the crate, starting with the goat, so that each
        // placement really changes the tile.
        builder.manager->Do(std::make_unique<PlaceOperation>(*objects[++i % 2]));
        builder.Draw();
    }
}
BENCHMARK(BuilderEdit)->Unit(benchmark::kMicrosecond);

// Measures how long it takes to drag all tiles back and forth by one cell, or to drag a copy of all tiles.
void DragAllTiles(benchmark::State& state, bool isCopy) {
    FullBuilder builder;
    TilesMover tiles(*builder.manager);
    BuilderPointer corner;
    tiles.BeginSelect(corner);
    corner.cell = {29, 29};
    tiles.SelectTo(corner);
    tiles.EndSelect(corner);
    tiles.BeginMove({0, 0}, isCopy);
    int32_t step = 0;
    for (auto _ : state) {
        // The offset alternates between 2 and 1. It is never 0, so the tiles move in each
        // iteration but don't return to where they started.
        tiles.MoveTo({1 + ++step % 2, 0});
        builder.Draw();
    }
}
void BuilderMoveAllTiles(benchmark::State& state) {
    DragAllTiles(state, false);
}
void BuilderCopyAllTiles(benchmark::State& state) {
    DragAllTiles(state, true);
}
BENCHMARK(BuilderMoveAllTiles)->Unit(benchmark::kMillisecond);
BENCHMARK(BuilderCopyAllTiles)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace warren
