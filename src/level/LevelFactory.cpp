#include "level/LevelFactory.h"

#include "core/ListExtensions.h"
#include "level/LocalBuilderItemManager.h"

namespace warren::LevelFactory {

std::unique_ptr<LevelDefinition> TemplateLevelDefinition(Theme theme, Coordinate gridSize, Random& random) {
    auto level = std::make_unique<LevelDefinition>(gridSize, theme);
    const auto place = [&level, &random](Coordinate cell, std::string_view name) {
        if (const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(name)) {
            object->AssignRandomId(
                random, [&level](std::string_view id) { return level->TileObjectWithId(id, true) != nullptr; });
            object->startCoordinate = cell;
            level->Insert(object);
        }
    };

    const Coordinate middle = gridSize / 2;
    const Coordinate south = middle.CoordinateInDirection(Direction::South);
    const Coordinate north = middle.CoordinateInDirection(Direction::North);
    place(south, "ground");
    place(south, "rabbit");
    place(middle, "ground");
    place(north, "ground");
    place(north, "portal_ground");

    level->PopulateReferenceData();
    level->UpdateCachedData();
    return level;
}

void ApplyTemplateDefaults(Level& level, Random& random, int32_t dimension, std::optional<Theme> theme) {
    const Theme chosen = theme ? *theme : ListExtensions::RandomObject(ThemeHelper::AllThemes, random);
    level.StoreLevelDefinition(*TemplateLevelDefinition(chosen, {dimension, dimension}, random));
}

Level TemplateLevel(Random& random, int32_t dimension, std::optional<Theme> theme) {
    Level level;
    ApplyTemplateDefaults(level, random, dimension, theme);
    return level;
}

} // namespace warren::LevelFactory
