/*
 * Edits whole cells at once and repairs what reaches beyond a cell: switch links, hole pairs,
 * ground groups and paths. Placing erases its target cells first. Replacing saves all links,
 * erases, places, and then restores the links. The two operations at the end clean up after an
 * edit and pass each unfit object to EraseOperation.
 */
#include "builder/operations/TileOperations.h"

#include "builder/EditedLevel.h"
#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"

#include <algorithm>
#include <iterator>
#include <ranges>

namespace warren {

void EraseTilesOperation::Apply(EditedLevel& level) {
    // Collect the ids while the tiles still exist. Groups, links and hole pairs are then repaired
    // once, after the last tile is gone.
    std::vector<std::string> ids;
    // Go backwards, because removing tiles from the end of the list is faster.
    for (const Coordinate cell : _coordinates | std::views::reverse) {
        const std::shared_ptr<Tile> tile = level.definition.TileAtCoordinate(cell);
        if (!tile)
            continue;
        for (const TileObjectPtr& object : tile->objects)
            ids.push_back(object->id);
        level.definition.Remove(*tile);
    }
    level.definition.UnlinkGroundIds(ids); // takes the grounds out of their groups, which stay linked to switches
    for (const std::string& id : ids)
        LinkHelper::Unlink(level, id);
    level.definition.UpdateLinkedHoleIdPairs();
}

PlaceTilesOperation::PlaceTilesOperation(const std::vector<Tile>& tiles, std::vector<LinkedGroundGroup> groups)
    : _tiles(tiles), _groups(std::move(groups)) {
    // Copying a tile copies only the pointers to its objects. Clone them, so that later changes to
    // the originals don't reach this operation.
    for (Tile& tile : _tiles) {
        for (TileObjectPtr& object : tile.objects)
            object = object->Clone();
    }
}

void PlaceTilesOperation::Apply(EditedLevel& level) {
    std::vector<Coordinate> cells;
    std::ranges::transform(_tiles, std::back_inserter(cells), &Tile::coordinate);
    EraseTilesOperation(std::move(cells)).Apply(level);
    std::vector<TileObjectPtr> placedObjects;
    for (const Tile& tile : _tiles) {
        // Such a tile has still had its cell erased above, so a tile without objects leaves its
        // cell empty.
        if (!level.definition.IsCoordinateWithinGrid(tile.coordinate) || tile.objects.empty())
            continue;
        const auto placed = std::make_shared<Tile>(Tile{tile.coordinate, {}});
        for (const TileObjectPtr& object : tile.objects) {
            // This can also remove an object that came with an earlier tile of this loop. The
            // filter below takes it off the list.
            if (const auto removal = EntityPlacer::RequiredEntityRemovalOperation(level, object->name))
                removal->Apply(level);
            placed->Insert(object->Clone());
            EntityPlacer::AssignFreeIds(level, *placed->objects.back());
            placedObjects.push_back(placed->objects.back());
        }
        level.definition.Insert(placed);
    }
    // Leave out objects that a later object has replaced, because a level can have only one of their kind.
    std::erase_if(placedObjects, [&level](const TileObjectPtr& object) {
        // Compare pointers, not just ids: a removed object gives null, and a different object with
        // the same id doesn't count either.
        return level.definition.TileObjectWithId(object->id, false) != object;
    });
    // Wait until all tiles are in, because an object may link to one on a later tile.
    for (const TileObjectPtr& object : placedObjects)
        LinkHelper::DropLooseLinks(level, object);
    level.definition.UpdateLinkedHoleIdPairs();
    for (const LinkedGroundGroup& group : _groups)
        level.definition.UpdateLinkedGroundGroup(group.id, group.groundObjectIds, group.positionalMovement);
    for (const TileObjectPtr& object : placedObjects)
        MovementOperations::KeepWithinGrid(level, *object);
}

void ReplaceTilesOperation::Apply(EditedLevel& level) {
    // Save the links now, because erasing unlinks each object it removes.
    const LinkHelper::Links links = LinkHelper::AllLinks(level);
    _eraseOldTiles.Apply(level);
    _placeNewTiles.Apply(level);
    LinkHelper::Restore(level, links);
    // Placing has already checked the paths, but before the links were restored. Tiles() holds the
    // operation's own copies, so look up the placed objects by id.
    for (const Tile& tile : _placeNewTiles.Tiles()) {
        for (const TileObjectPtr& object : tile.objects) {
            if (const TileObjectPtr placed = level.definition.TileObjectWithId(object->id, false))
                MovementOperations::KeepWithinGrid(level, *placed);
        }
    }
}

EraseUnlinkedHolesOperation::EraseUnlinkedHolesOperation(const LevelDefinition& before) {
    for (const TileObjectPtr& hole : before.GetUnlinkedHoleObjects())
        _waitingIds.insert(hole->id);
}

void EraseUnlinkedHolesOperation::Apply(EditedLevel& level) {
    for (const TileObjectPtr& hole : level.definition.GetUnlinkedHoleObjects()) {
        // Erases each hole that is unpaired now but wasn't at creation, even one that the edit has
        // added. If h1 had no partner before and h2 has just lost its own, h1 stays and h2 goes.
        if (_waitingIds.contains(hole->id))
            continue;
        EraseOperation(*hole).Apply(level);
        _hasErased = true;
    }
}

void EraseMisplacedOperation::Apply(EditedLevel& level) {
    // Collect first, because erasing changes the object lists. If an object is already gone along
    // with the one it stood on, EraseOperation only logs a warning.
    std::vector<TileObjectPtr> misplaced;
    for (const Coordinate cell : _coordinates) {
        const std::shared_ptr<Tile>& tile = level.definition.TileAtCoordinate(cell);
        if (!tile)
            continue;
        std::ranges::copy_if(tile->objects, std::back_inserter(misplaced), [&](const TileObjectPtr& object) {
            return !KindRules::IsValidPlacement(level, *object, cell);
        });
    }
    for (const TileObjectPtr& object : misplaced)
        EraseOperation(*object).Apply(level);
}

} // namespace warren
