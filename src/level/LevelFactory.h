#pragma once

#include "core/Coordinate.h"
#include "level/Level.h"
#include "level/LevelDefinition.h"
#include "level/Theme.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace warren {

class Random;

// Creates the content that new levels start with: a rabbit, one free cell and the portal, in the middle of the grid.
namespace LevelFactory {

inline constexpr int32_t DefaultDimension = 15;

std::unique_ptr<LevelDefinition> TemplateLevelDefinition(Theme theme, Coordinate gridSize, Random& random);

// Replaces the level's content by the template. Picks a random theme if none is given.
void ApplyTemplateDefaults(Level& level, Random& random, int32_t dimension = DefaultDimension,
                           std::optional<Theme> theme = {});
Level TemplateLevel(Random& random, int32_t dimension = DefaultDimension, std::optional<Theme> theme = {});

} // namespace LevelFactory

} // namespace warren
