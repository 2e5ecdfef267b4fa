/*
 * Builds levels in code, plays them briefly and renders them into textures. DrawKinds lets
 * ChooseExhibits load a level in a passing game to learn what can be switched off, then builds the
 * exhibition from the longer list. DrawIsland turns a map of characters into a level. Both end in
 * DrawLevel, which loads the level into a fresh scene, runs it until the entities have arrived and
 * draws it. The result is a texture rather than an image, so that callers can use it as a sprite.
 */
#include "Levels.h"

#include "engine/MainLoop.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "level/StartFeature.h"
#include "play/LevelGame.h"
#include "presentation/LevelStage.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/ToggleComponent.h"

#include <array>
#include <set>

namespace warren {

namespace {

constexpr int32_t Columns = 32;
constexpr Coordinate Pitch = {2, 3}; // distance from one object to the next, in tiles

struct Exhibit {
    std::string name;
    bool isOff = false;
};

// Sets the id as given. The builders here form it from a number or a cell with a prefix, which
// keeps the ids within a level apart.
TileObjectPtr MakeObject(const Exhibit& exhibit, const std::string& id, Coordinate cell) {
    TileObjectPtr object = LocalBuilderItemManager::GetTileObject(exhibit.name);
    object->id = id;
    object->startCoordinate = cell;
    if (exhibit.isOff)
        object->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
    return object;
}

// False for objects that replace the ground or float free of it; BuildExhibition then leaves out
// the ground tile in their cell.
bool StandsOnGround(const TileObject& object) {
    return !object.IsGround() && object.type != TileObjectType::OffGround &&
           !object.IsObstacleType(ObstacleType::River);
}

// Completes a definition after its last Insert. The reference data and the cached data are brought
// up to date before the level stores it.
std::shared_ptr<Level> ToLevel(LevelDefinition& definition) {
    definition.PopulateReferenceData();
    definition.UpdateCachedData();
    auto level = std::make_shared<Level>();
    level->StoreLevelDefinition(definition);
    return level;
}

std::shared_ptr<Level> BuildExhibition(const std::vector<Exhibit>& exhibits, Theme theme) {
    constexpr int32_t PerRow = Columns / Pitch.x;
    // Rounds up to full rows of 16 exhibits with three tiles each: 17 exhibits need two rows, so 6
    // tiles.
    const int32_t rows = (static_cast<int32_t>(exhibits.size()) + PerRow - 1) / PerRow * Pitch.y;
    LevelDefinition definition({Columns, rows}, theme);
    for (int32_t y = 0; y < rows; ++y) {
        for (int32_t x = 0; x < Columns; ++x) {
            const Coordinate cell = {x, y};
            const int32_t number = (rows - 1 - y) / Pitch.y * PerRow + x / Pitch.x;
            // Exhibits stand in every second column and in the middle line of their three. Columns
            // between them and lines above and below stay plain ground.
            const bool isTaken =
                x % Pitch.x == 0 && (rows - 1 - y) % Pitch.y == 1 && number < static_cast<int32_t>(exhibits.size());
            const TileObjectPtr object =
                isTaken ? MakeObject(exhibits[static_cast<size_t>(number)], "kind" + std::to_string(number), cell)
                        : nullptr;
            if (!object || StandsOnGround(*object))
                definition.Insert(MakeObject({"ground"}, "ground" + cell.Description(), cell));
            if (object)
                definition.Insert(object);
        }
    }
    return ToLevel(definition);
}

// All characters except for dots are land.
constexpr std::array<std::string_view, 12> IslandMap = {
    "....................", //
    "...####......####...", //
    ".R###ww#.###.#ii#...", //
    ".##..www######iiii#.", //
    ".##...w#......#ii##.", //
    ".#######...#...###..", //
    "..##ss##.#####..#...", //
    "..##sss#.#...#..#...", //
    "..#..s##.#.#.#.#.bbb", //
    "..#######m####..#BBB", //
    ".....###mm##........", //
    "....................",
};

// What a letter of the map stands for: the ground tile, and an object on top of it unless `thing`
// is empty.
struct Symbol {
    char letter;
    std::string_view ground;
    std::string_view thing;
};

constexpr Symbol Symbols[] = {
    {'#', "ground", ""},           {'b', "ground_breakable", ""}, {'B', "ground_breakable_ice", ""},
    {'i', "ground", "ground_ice"}, {'w', "ground", "wall_wood"},  {'s', "ground", "wall_stone"},
    {'m', "ground", "wall_metal"}, {'R', "ground", "rabbit"},
};

std::shared_ptr<Level> BuildIsland(Theme theme) {
    // The width comes from the first row, so the others must be as long.
    constexpr Coordinate Size = {static_cast<int32_t>(IslandMap[0].size()), static_cast<int32_t>(IslandMap.size())};
    LevelDefinition definition(Size, theme);
    for (int32_t y = 0; y < Size.y; ++y) {
        for (int32_t x = 0; x < Size.x; ++x) {
            // The first string is the top of the island, but y = 0 is the bottom, so the rows are
            // read in reverse. The rabbit in row 2 of the text ends up in the cell (1, 9).
            const char letter = IslandMap[static_cast<size_t>(Size.y - 1 - y)][static_cast<size_t>(x)];
            const auto* symbol = std::ranges::find(Symbols, letter, &Symbol::letter);
            // Dots have no symbol and leave their cell empty, as would a letter that isn't in the
            // table.
            if (symbol == std::end(Symbols))
                continue;
            const Coordinate cell = {x, y};
            definition.Insert(MakeObject({std::string(symbol->ground)}, "ground" + cell.Description(), cell));
            if (!symbol->thing.empty())
                definition.Insert(MakeObject({std::string(symbol->thing)}, "thing" + cell.Description(), cell));
        }
    }
    return ToLevel(definition);
}

// The scene is declared first because the game and the loop refer to it; locals go away in reverse
// order, so it outlives them. Only the texture leaves this function.
Result<std::unique_ptr<RenderTexture>> DrawLevel(Renderer& renderer, Media& media, const std::shared_ptr<Level>& level,
                                                 int pixelsPerTile) {
    Scene scene;
    LevelGame game{scene};
    LevelStage stage(game, media);
    MainLoop loop(scene);
    if (const auto failure = game.Load(level, {}))
        return *failure;
    stage.BeginLevel();

    // Lets all entities land, and then moves the rabbit, which ends the rabbit's arrival animation. Enemies can't hurt
    // the rabbit in so few ticks.
    constexpr int TicksBeforeStep = 26;
    constexpr int TicksAfterStep = 8;
    // Runs 34 ticks of fixed length, so the pose of the entities doesn't depend on the speed of
    // the machine. On the island, the tile below the rabbit on the map is plain ground, which
    // leaves room for the step.
    for (int tick = 0; tick < TicksBeforeStep + TicksAfterStep; ++tick) {
        if (tick == TicksBeforeStep)
            game.Move(Direction::South);
        loop.RunFrame(MainLoop::FixedDelta);
    }

    constexpr int Margins = 2;
    // Two extra tiles in each direction leave a border around the level. The island of 20 x 12
    // tiles at 96 pixels becomes 2112 x 1344.
    auto picture = std::make_unique<RenderTexture>((level->gridSize.x + Margins) * pixelsPerTile,
                                                   (level->gridSize.y + Margins) * pixelsPerTile);
    stage.DrawWholeLevel(renderer, *picture);
    return picture;
}

// Lists every kind of entity. Those that can be switched off are listed a second time, switched off.
Result<std::vector<Exhibit>> ChooseExhibits(Theme theme) {
    std::vector<Exhibit> exhibits;
    for (const std::string& name : LocalBuilderItemManager::EntityNames())
        exhibits.push_back({name});
    // This scene and game serve only to create the entities, since the template of an object
    // doesn't tell here whether its entity gets a ToggleComponent.
    Scene scene;
    LevelGame game{scene};
    if (const auto failure = game.Load(BuildExhibition(exhibits, theme), {}))
        return *failure;
    std::set<std::string> switched;
    for (const LevelEntity* entity : game.Environment().AllEntities()) {
        // Ground that can be switched is left out, so it appears only once.
        if (entity->toggleComponent && !entity->tileObject->IsGround())
            switched.insert(entity->entityName);
    }
    // Copies go to the end, so the exhibits listed before keep their numbers and places.
    for (const std::string& name : switched)
        exhibits.push_back({name, true});
    return exhibits;
}

} // namespace

Result<std::unique_ptr<RenderTexture>> DrawKinds(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile) {
    const Result<std::vector<Exhibit>> exhibits = ChooseExhibits(theme);
    if (!exhibits)
        return Failure{exhibits.Error()};
    return DrawLevel(renderer, media, BuildExhibition(*exhibits, theme), pixelsPerTile);
}

Result<std::unique_ptr<RenderTexture>> DrawIsland(Renderer& renderer, Media& media, Theme theme, int pixelsPerTile) {
    return DrawLevel(renderer, media, BuildIsland(theme), pixelsPerTile);
}

} // namespace warren
