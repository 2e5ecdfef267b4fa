/*
 * Answers the questions of the tile set rules from the current state of a LevelEnvironment. Tiles
 * are put together on request from the entities that started on a cell, and the other queries are
 * passed on to the environment.
 */
#include "presentation/tilesets/LevelEntityTracker.h"

#include "level/LevelDefinition.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

const std::shared_ptr<Tile>& LevelEntityTracker::TileAtCoordinate(Coordinate coordinate) const {
    // Makes a new tile instead of emptying the old one, so a caller that has copied the pointer
    // keeps its tile unchanged.
    _tile = std::make_shared<Tile>();
    _tile->coordinate = coordinate;
    for (const LevelEntity* entity : _environment.EntitiesWithStartCoordinate(coordinate))
        _tile->objects.push_back(entity->tileObject);
    return _tile;
}

bool LevelEntityTracker::AreGroundsLinked(const TileObject& ground, const TileObject& other) const {
    const LinkedGroundGroup* group = _environment.LinkedGroundGroupForGroundId(ground.id);
    if (!group)
        return _environment.Definition().AreGroundsLinked(ground, other);
    // If the other ground has no group, this compares with null and is false. A ground isn't
    // linked to itself.
    return group == _environment.LinkedGroundGroupForGroundId(other.id) && ground.id != other.id;
}

const PositionalMovement* LevelEntityTracker::GetPositionalMovement(const TileObject& object) const {
    return _environment.GetPositionalMovement(object);
}

bool LevelEntityTracker::HasPositionalMovement(const TileObject& object) const {
    const PositionalMovement* movement = GetPositionalMovement(object);
    return movement && movement->IsValid();
}

const LevelEntity* LevelEntityTracker::EntityOf(const TileObject& object) const {
    return _environment.EntityWithObjectId(object.id);
}

} // namespace warren
