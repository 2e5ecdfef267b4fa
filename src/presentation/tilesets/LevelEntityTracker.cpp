#include "presentation/tilesets/LevelEntityTracker.h"

#include "level/LevelDefinition.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

const std::shared_ptr<Tile>& LevelEntityTracker::TileAtCoordinate(Coordinate coordinate) const {
    _tile = std::make_shared<Tile>();
    _tile->coordinate = coordinate;
    for (const LevelEntity* entity : _environment.EntitiesWithStartCoordinate(coordinate))
        _tile->objects.push_back(entity->tileObject);
    return _tile;
}

std::vector<std::string> LevelEntityTracker::LinkedTileObjectIds(const TileObject& object) const {
    const LinkedGroundGroup* group = object.IsGround() ? _environment.LinkedGroundGroupForGroundId(object.id) : nullptr;
    if (!group || group->groundObjectIds.empty())
        return _environment.Definition().LinkedTileObjectIds(object);
    std::vector<std::string> ids = group->groundObjectIds;
    std::erase(ids, object.id);
    return ids;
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
