/*
 * Lays out one object for each entity name in a level, plays the level for a moment and draws it
 * whole. DrawKinds loads two levels in the same game: the first only shows which entities have a
 * ToggleComponent, and the second adds copies of those, switched off. The stage begins after the
 * second load, so only that level is drawn.
 */
#include "Kinds.h"

#include "entities/LevelEntity.h"
#include "entities/machines/ToggleComponent.h"
#include "level/LevelDefinition.h"
#include "level/LocalBuilderItemManager.h"
#include "level/StartFeature.h"
#include "play/HeadlessGame.h"
#include "presentation/LevelStage.h"

#include <set>

namespace warren {

namespace {

constexpr int32_t Columns = 32;
constexpr Coordinate Pitch = {2, 3}; // tiles from one to the next

struct Exhibit {
    std::string name;
    bool isOff = false;
};

TileObjectPtr MakeObject(const Exhibit& exhibit, const std::string& id, Coordinate cell) {
    TileObjectPtr object = LocalBuilderItemManager::GetTileObject(exhibit.name);
    object->id = id;
    object->startCoordinate = cell;
    if (exhibit.isOff)
        object->startFeatureMask = static_cast<uint32_t>(StartFeature::OffState);
    return object;
}

// Ground, objects of type OffGround and rivers take their cell without a ground tile beneath.
bool StandsOnGround(const TileObject& object) {
    return !object.IsGround() && object.type != TileObjectType::OffGround &&
           !object.IsObstacleType(ObstacleType::River);
}

// Fills rows of 16 exhibits from the top left. Each row is three tiles high with the objects in
// its middle line, so they have free ground above and below. Twenty exhibits need two rows, or 6
// tiles in height.
std::shared_ptr<Level> BuildLevel(const std::vector<Exhibit>& exhibits, Theme theme) {
    constexpr int32_t PerRow = Columns / Pitch.x;
    const int32_t rows = (static_cast<int32_t>(exhibits.size()) + PerRow - 1) / PerRow * Pitch.y;
    LevelDefinition definition({Columns, rows}, theme);
    for (int32_t y = 0; y < rows; ++y) {
        for (int32_t x = 0; x < Columns; ++x) {
            const Coordinate cell = {x, y};
            // Counts from the top, although y grows upwards. With 6 rows, the cell (4, 1) gives (6
            // - 1 - 1) / 3 * 16 + 4 / 2 = 18, the third exhibit in the second row.
            const int32_t number = (rows - 1 - y) / Pitch.y * PerRow + x / Pitch.x;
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
    // Both calls need the complete set of objects, so they follow the last Insert and come before
    // the definition is stored.
    definition.PopulateReferenceData();
    definition.UpdateCachedData();
    auto level = std::make_shared<Level>();
    level->StoreLevelDefinition(definition);
    return level;
}

} // namespace

Result<Image> DrawKinds(Renderer& renderer, Media& media, std::string_view themeName, int pixelsPerTile) {
    HeadlessGame game;
    LevelStage stage(game, media);
    const Theme theme = ThemeExtensions::ToTheme(themeName);
    if (theme == Theme::Universal)
        return Failure{"there is no theme " + std::string(themeName)};

    std::vector<Exhibit> exhibits;
    for (const std::string& name : LocalBuilderItemManager::EntityNames())
        exhibits.push_back({name});
    if (const auto failure = game.Load(BuildLevel(exhibits, theme), {}))
        return *failure;
    // A set, because several entities can share a name and each name should get one copy. It also
    // sorts the copies.
    std::set<std::string> switched;
    for (const LevelEntity* entity : game.Environment().AllEntities()) {
        if (entity->toggleComponent && !entity->tileObject->IsGround())
            switched.insert(entity->entityName);
    }
    for (const std::string& name : switched)
        exhibits.push_back({name, true});

    const std::shared_ptr<Level> level = BuildLevel(exhibits, theme);
    if (const auto failure = game.Load(level, {}))
        return *failure;
    stage.BeginLevel();

    // Until all have landed. The rabbit's first step ends its arrival, and nobody has time to hurt anybody.
    constexpr int TicksBeforeStep = 26;
    constexpr int TicksAfterStep = 8;
    for (int tick = 0; tick < TicksBeforeStep + TicksAfterStep; ++tick) {
        // The move is given before the frame of tick 26 runs, so that frame and the seven after it
        // show the step.
        if (tick == TicksBeforeStep)
            game.Move(Direction::South);
        stage.RunFrame(MainLoop::FixedDelta);
    }

    constexpr int Margins = 2;
    const RenderTexture picture((level->gridSize.x + Margins) * pixelsPerTile,
                                (level->gridSize.y + Margins) * pixelsPerTile);
    stage.DrawWholeLevel(renderer, picture);
    return picture.Read();
}

} // namespace warren
