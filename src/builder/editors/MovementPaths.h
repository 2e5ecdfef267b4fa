#pragma once

#include "builder/tools/BuilderMarks.h"

#include <optional>
#include <vector>

namespace warren {

class LevelDefinition;

// The ways of what moves to and fro, as dotted lines between the middles of two cells.
namespace MovementPaths {

std::optional<BuilderMarks::Path> Of(const LevelDefinition& definition, const TileObject& object);
// For an object in hand, whose way begins where it is held.
std::optional<BuilderMarks::Path> From(Vector2 center, const LevelDefinition& definition, const TileObject& object);
std::vector<BuilderMarks::Path> All(const LevelDefinition& definition);

// The object, and the grounds that move with it.
std::vector<TileObjectPtr> MovedTogether(const LevelDefinition& definition, const TileObjectPtr& object);

} // namespace MovementPaths

} // namespace warren
