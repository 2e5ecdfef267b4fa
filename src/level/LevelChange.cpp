/*
 * Records edits of a level as differences, for undo and redo. A LevelSnapshot remembers the last
 * known state; ChangeTo compares it with the live definition, and Apply then moves the snapshot
 * forward by that change. Tiles are copied whenever they pass between the definition and a change,
 * so later edits of the level can't alter the history.
 */
#include "level/LevelChange.h"

#include "engine/RecordJson.h"
#include "level/LevelDefinition.h"

#include <algorithm>

namespace warren {

namespace {

// Copying a Tile copies only the pointers to its objects, so each object is cloned as well.
std::shared_ptr<Tile> Copy(const Tile& tile) {
    auto copy = std::make_shared<Tile>(tile);
    for (TileObjectPtr& object : copy->objects)
        object = std::make_shared<TileObject>(*object);
    return copy;
}

// A null tile means that the cell must be empty.
void SetTile(LevelDefinition& definition, Coordinate cell, const Tile* tile) {
    if (tile)
        definition.Insert(Copy(*tile));
    else if (const std::shared_ptr<Tile> old = definition.TileAtCoordinate(cell))
        definition.Remove(*old);
}

bool AreEqual(const LinkContext& a, const LinkContext& b) {
    return AreFieldsEqual(a.linkedGroundGroupById, b.linkedGroundGroupById) &&
           AreFieldsEqual(a.linkedHoleIdPairs, b.linkedHoleIdPairs);
}

} // namespace

void LevelChange::Undo(LevelDefinition& definition) const {
    for (const Cell& cell : cells)
        SetTile(definition, cell.coordinate, cell.before.get());
    if (links)
        definition.SetLinkContext(links->before);
    definition.SortTiles();
}

void LevelChange::Redo(LevelDefinition& definition) const {
    for (const Cell& cell : cells)
        SetTile(definition, cell.coordinate, cell.after.get());
    if (links)
        definition.SetLinkContext(links->after);
    definition.SortTiles();
}

// Compared with an empty snapshot, every tile counts as added, so applying that change copies the
// whole level.
LevelSnapshot::LevelSnapshot(const LevelDefinition& definition) {
    Apply(ChangeTo(definition));
}

LevelChange LevelSnapshot::ChangeTo(const LevelDefinition& definition) const {
    LevelChange change;
    for (const auto& tile : definition.Tiles()) {
        const auto known = _tiles.find(tile->coordinate);
        if (known == _tiles.end())
            change.cells.push_back({tile->coordinate, nullptr, Copy(*tile)});
        else if (!AreFieldsEqual(*known->second, *tile))
            change.cells.push_back({tile->coordinate, known->second, Copy(*tile)});
    }
    // Finds removed tiles, which the loop above can't see because it visits only tiles that still
    // exist.
    for (const auto& [coordinate, tile] : _tiles) {
        if (!definition.TileAtCoordinate(coordinate))
            change.cells.push_back({coordinate, tile, nullptr});
    }
    // Removed cells were appended after the others, so the order by coordinate has to be restored.
    std::ranges::sort(change.cells, {}, &LevelChange::Cell::coordinate);

    LinkContext links = definition.GetLinkContext();
    if (!AreEqual(_links, links))
        change.links = {_links, std::move(links)};
    return change;
}

// Shares the change's tiles without copying them, which is why they are held as const.
void LevelSnapshot::Apply(const LevelChange& change) {
    for (const LevelChange::Cell& cell : change.cells) {
        if (cell.after)
            _tiles[cell.coordinate] = cell.after;
        else
            _tiles.erase(cell.coordinate);
    }
    if (change.links)
        _links = change.links->after;
}

} // namespace warren
