/*
 * Creates random builder operations for the level that _manager holds at the moment, without
 * applying them. Any picks an object and a kind of operation, and the helpers supply cells,
 * movements, contents and further objects. Unlike RandomLevel, most of this code doesn't ask the
 * placement rules first, so operations can point outside the grid, name missing objects or reuse
 * an id. When nothing suitable exists, the helpers return a substitute instead of null, so callers
 * can dereference the result.
 */
#include "RandomOperations.h"

#include "builder/BuilderManager.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/PropertyOperations.h"
#include "builder/operations/TileOperations.h"
#include "level/LocalBuilderItemManager.h"

namespace warren {

// A random cell, mostly one with objects.
Coordinate RandomOperations::AnyCell() {
    // Three of four calls choose an existing tile, if there is one. The others reach one cell past
    // each edge: a width of 8 gives x from -1 to 8.
    if (!_chance.Happens(4) && !_manager.Definition().Tiles().empty())
        return _chance.Any(_manager.Definition().Tiles())->coordinate;
    return {_chance.Between(-1, _manager.Definition().gridSize.x),
            _chance.Between(-1, _manager.Definition().gridSize.y)};
}

TileObjectPtr RandomOperations::AnyObject() {
    if (_manager.Definition().Tiles().empty())
        return std::make_shared<TileObject>("ground", "none");
    // Chooses a tile first and then one of its objects, so an object that shares its tile with two
    // others is picked a third as often as one that stands alone. Tiles must have at least one
    // object.
    const auto& objects = _chance.Any(_manager.Definition().Tiles())->objects;
    return _chance.Any(objects);
}

// Returns no movement in one of four calls, which lets callers clear an existing one. Otherwise
// length and speed can both be 0, which RandomLevel::Move avoids.
std::optional<PositionalMovement> RandomOperations::AnyMovement() {
    if (_chance.Happens(4))
        return {};
    PositionalMovement movement(_chance.Happens(2) ? Coordinate(_chance.Between(-5, 5), 0)
                                                   : Coordinate(0, _chance.Between(-5, 5)));
    movement.speed = _chance.Between(0, 3);
    return movement;
}

std::unique_ptr<BuilderOperation> RandomOperations::Any() {
    const TileObjectPtr object = AnyObject();
    // Of the 20 numbers, five place something, two erase, and each other operation has one. The
    // default covers only 19, so a new case must also raise the limit or take over a number.
    switch (_random.Next(20)) {
    case 0:
    case 1:
    case 2:
    case 3:
    case 4:
        return Placing();
    case 5:
    case 6:
        return std::make_unique<EraseOperation>(*object);
    case 7:
        return std::make_unique<RotateOperation>(*object, 90.f * static_cast<float>(_random.Next(4)));
    case 8:
        return std::make_unique<SetSpeedOperation>(*object, _random.Next(4));
    case 9:
        // Covers every combination of the four lowest bits, whether or not the object has such
        // features.
        return std::make_unique<SetStartFeatureMaskOperation>(*object, _random.Next(16));
    case 10:
        return MovementOperations::SetMovement(*object, AnyMovement());
    case 11:
        // An empty list removes the links of the lever. Otherwise the target can be any object,
        // even the lever itself.
        return std::make_unique<SetLinkedObjectIdsOperation>(*AnyOf(ObstacleType::Lever),
                                                             _chance.Happens(3) ? std::vector<std::string>()
                                                                                : std::vector{AnyObject()->id});
    case 12:
        // Both calls can return the same hole, or an object that isn't in the level.
        return std::make_unique<LinkHolesOperation>(AnyOf(ObstacleType::Hole)->id, AnyOf(ObstacleType::Hole)->id);
    case 13:
        return std::make_unique<ToggleLinkedGroundIdsOperation>(*AnyGround(), AnyGround()->id, AnyMovement());
    case 14:
        return std::make_unique<SetContainedObjectOperation>(*object, AnyContent());
    case 15:
        // One time in five the portal gets the id of an existing object, so the operation has to
        // deal with a duplicate.
        return std::make_unique<SetIdOperation>(*AnyOf(ObstacleType::PortalGround),
                                                _chance.Happens(5) ? object->id : "realm." + object->id);
    case 16:
        return MovingTiles();
    case 17:
        return std::make_unique<EraseUnlinkedHolesOperation>(LevelDefinition());
    case 18:
        return ToggledLink(*object);
    default:
        return std::make_unique<SetMusicNoteOperation>(
            *object, _chance.Happens(2) ? std::nullopt : std::optional<int32_t>(_random.Next(12)));
    }
}

std::unique_ptr<BuilderOperation> RandomOperations::Placing() {
    static const std::vector<std::string> Linking = {"hole", "hole", "ground", "lever_wood", "portal_ground_kingdom"};
    // A third of the objects come from the short list, where holes appear twice, so that the
    // linking operations find something to work on.
    const TileObjectPtr object =
        LocalBuilderItemManager::GetTileObject(_chance.Any(_chance.Happens(3) ? Linking : _names));
    object->startCoordinate = AnyCell();
    if (_chance.Happens(3))
        object->SetStartDirection(static_cast<Direction>(_chance.Between(1, 4)));
    if (_chance.Happens(4))
        object->positionalMovement = AnyMovement();
    return std::make_unique<PlaceOperation>(*object, _chance.Happens(5));
}

// Moves a rectangle of tiles, perhaps beyond the edge of the grid.
std::unique_ptr<BuilderOperation> RandomOperations::MovingTiles() {
    const Coordinate from = AnyCell();
    const Coordinate way(_chance.Between(-3, 3), _chance.Between(-3, 3));
    std::vector<Coordinate> cells;
    std::vector<Tile> tiles;
    // Counts down through a block three cells wide. Starting from 5, i runs from 4 to 0 and gives
    // offsets (1, 1), (0, 1), (2, 0), (1, 0) and (0, 0).
    for (int i = _chance.Between(1, 9); i-- > 0;) {
        const Coordinate cell = from + Coordinate(i % 3, i / 3);
        // Empty cells are listed too, while tiles only gets those that exist, so the two lists can
        // differ in length.
        cells.push_back(cell);
        if (const auto& tile = _manager.Definition().TileAtCoordinate(cell))
            tiles.push_back({cell + way, tile->objects});
    }
    if (_chance.Happens(4))
        return std::make_unique<PlaceTilesOperation>(tiles); // copies the tiles instead of moving them
    return std::make_unique<ReplaceTilesOperation>(std::move(cells), tiles);
}

std::unique_ptr<BuilderOperation> RandomOperations::ToggledLink(const TileObject& object) {
    const KindRule* rule = KindRules::LinkRule(_manager.GetEditedLevel(), object);
    GroupedBuilderOperation::Operations operations;
    // Stops at the first link that yields operations. Without a rule, or after twenty misses, the
    // result is a group with no operations, not null.
    for (int i = 0; i < 20 && rule && operations.empty(); ++i) {
        const TileObjectPtr other = AnyObject();
        if (rule->CanLink(_manager.GetEditedLevel(), object, *other))
            operations = rule->ToggleLink(_manager.GetEditedLevel(), object, *other);
    }
    return std::make_unique<GroupedBuilderOperation>(std::move(operations));
}

std::optional<ContainedTileObject> RandomOperations::AnyContent() {
    if (_chance.Happens(3))
        return {};
    // The name can be anything in _names, without asking KindRules::Containables as
    // RandomLevel::Fill does.
    return ContainedTileObject{
        .id = TileObject::GenerateId(_random), .name = _chance.Any(_names), .startFeatureMask = {}};
}

// Returns a random object of this type. If the level has none, returns one that isn't in the level.
TileObjectPtr RandomOperations::AnyOf(ObstacleType type) {
    std::vector<TileObjectPtr> objects;
    for (const auto& [object, container] : _manager.Definition().TileObjects(false)) {
        if (object->IsObstacleType(type))
            objects.push_back(object);
    }
    return objects.empty() ? std::make_shared<TileObject>("none", "none") : _chance.Any(objects);
}

TileObjectPtr RandomOperations::AnyGround() {
    // Guesses ten times instead of searching, so the last resort below may return something that
    // isn't ground.
    for (int i = 0; i < 10; ++i) {
        if (const TileObjectPtr object = AnyObject(); object->IsGround())
            return object;
    }
    return AnyObject();
}

} // namespace warren
