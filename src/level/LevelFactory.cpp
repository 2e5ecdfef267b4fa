/*
 * Builds the small level that new levels start from. TemplateLevelDefinition places and prepares
 * the tiles, and the other two functions store the result in a given or a new Level.
 */
#include "level/LevelFactory.h"

#include "core/ListExtensions.h"
#include "level/TileFactory.h"

namespace warren::LevelFactory {

std::unique_ptr<LevelDefinition> TemplateLevelDefinition(Theme theme, Coordinate gridSize, Random& random) {
    auto level = std::make_unique<LevelDefinition>(gridSize, theme);
    // A grid of 15 x 15 has its middle at (7, 7), so the rabbit stands at (7, 6) and the portal at
    // (7, 8). All three tiles fit only if the grid has at least three rows.
    const Coordinate middle = gridSize / 2;
    level->Insert(TileFactory::RabbitTile(random, middle.CoordinateInDirection(Direction::South)));
    level->Insert(TileFactory::GroundTile(random, middle));
    level->Insert(TileFactory::EndGoalTile(random, middle.CoordinateInDirection(Direction::North)));

    level->PopulateReferenceData();
    level->UpdateCachedData();
    return level;
}

void ApplyTemplateDefaults(Level& level, Random& random, int32_t dimension, std::optional<Theme> theme) {
    // The theme is chosen before the tiles use the same generator, so swapping these steps would
    // change what a seed produces.
    const Theme chosen = theme ? *theme : ListExtensions::RandomObject(ThemeHelper::AllThemes, random);
    level.StoreLevelDefinition(*TemplateLevelDefinition(chosen, {dimension, dimension}, random));
}

Level TemplateLevel(Random& random, int32_t dimension, std::optional<Theme> theme) {
    Level level;
    ApplyTemplateDefaults(level, random, dimension, theme);
    return level;
}

} // namespace warren::LevelFactory
