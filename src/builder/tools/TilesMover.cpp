/*
 * Keeps a rectangular selection of tiles and turns drags of it into edits of the level. BeginMove
 * takes copies of the tiles inside, and MoveTo restarts the open gesture and applies the whole
 * move again from these copies. Record commits the result as one undo step when the selection ends
 * or a new copy begins. SelectTo, EndSelect and BeginMove need a selection that BeginSelect has
 * started.
 */
#include "builder/tools/TilesMover.h"

#include "builder/tools/BuilderMarks.h"

#include <algorithm>

namespace warren {

// -- Selecting

void TilesMover::BeginSelect(const BuilderPointer& pointer) {
    EndEditing();
    const Coordinate cell = _manager.Definition().ClampCoordinateInGrid(pointer.cell);
    _corners = {Corner{cell, {}}, Corner{cell, pointer.id}};
}

// Both corners start at the second finger's cell; then the front one is given to the first finger,
// and SelectTo puts it in place.
void TilesMover::BeginSelect(const BuilderPointer& first, const BuilderPointer& second) {
    BeginSelect(second);
    _corners->front().pointerId = first.id;
    SelectTo(first);
}

void TilesMover::SelectTo(const BuilderPointer& pointer) {
    for (Corner& corner : *_corners) {
        if (corner.pointerId == pointer.id)
            corner.cell = _manager.Definition().ClampCoordinateInGrid(pointer.cell);
    }
}

void TilesMover::EndSelect(const BuilderPointer& pointer) {
    for (Corner& corner : *_corners) {
        if (corner.pointerId == pointer.id)
            corner.pointerId.reset();
    }
}

bool TilesMover::IsSelecting() const {
    return _corners && std::ranges::any_of(*_corners, [](const Corner& corner) { return !!corner.pointerId; });
}

Rect TilesMover::Area() const {
    const Coordinate a = _corners->front().cell;
    const Coordinate b = _corners->back().cell;
    const Vector2 min = (Coordinate(std::min(a.x, b.x), std::min(a.y, b.y)) + _way).ToVector2();
    // The corners are inclusive, hence the 1: columns 2 and 5 give a width of 4.
    return {min.x, min.y, static_cast<float>(std::abs(a.x - b.x) + 1), static_cast<float>(std::abs(a.y - b.y) + 1)};
}

bool TilesMover::Contains(Coordinate cell) const {
    return _corners && Area().Contains(cell.ToVector2());
}

// -- Moving

void TilesMover::BeginMove(Coordinate cell, bool isCopy) {
    if (!_gesture || isCopy)
        TakeTiles(isCopy);
    _wayBefore = _way;
    // Leaves out the way already moved, so that later drags add to it. With a way of (2, 0),
    // grabbing (5, 3) gives (3, 3), and MoveTo (6, 3) makes the way (3, 0).
    _grabbedAt = cell - _way;
    _isMoving = true;
}

void TilesMover::TakeTiles(bool isCopy) {
    Record();
    // The corners must take over the old way before it is set to zero, or the selection would jump
    // back to where it began.
    for (Corner& corner : *_corners)
        corner.cell = corner.cell + _way;
    _way = {};

    std::vector<Tile> tiles;
    _emptiedCells.clear();
    for (const std::shared_ptr<Tile>& tile : _manager.Definition().Tiles()) {
        if (!Contains(tile->coordinate))
            continue;
        Tile& taken = tiles.emplace_back(*tile);
        for (TileObjectPtr& object : taken.objects)
            object = object->Clone();
        if (!isCopy)
            _emptiedCells.push_back(tile->coordinate);
    }
    _tiles = isCopy ? TileCopies::Of(tiles, _manager) : TileCopies{std::move(tiles), {}};
    _gesture.emplace(_manager.Begin());
    _erasingHoles.emplace(_manager.Definition());
    _gesture->isQuiet = true;
}

void TilesMover::MoveTo(Coordinate cell) {
    if (!_isMoving || _way == cell - _grabbedAt)
        return;
    _way = cell - _grabbedAt;
    _gesture->Restart();
    if (_way == Coordinate())
        return _manager.ShowChanges();
    _gesture->Apply(*Moving());
}

std::unique_ptr<BuilderOperation> TilesMover::Moving() const {
    std::vector<Tile> moved = _tiles.tiles;
    std::vector<Coordinate> cells;
    for (Tile& tile : moved) {
        tile.coordinate = tile.coordinate + _way;
        cells.push_back(tile.coordinate);
    }
    GroupedBuilderOperation::Operations operations;
    // Copies leave no cells behind, so their tiles are only placed; a move also has to hand over
    // the cells it empties.
    if (_emptiedCells.empty())
        operations.push_back(std::make_unique<PlaceTilesOperation>(moved, _tiles.groups));
    else
        operations.push_back(std::make_unique<ReplaceTilesOperation>(_emptiedCells, moved));
    operations.push_back(std::make_unique<EraseMisplacedOperation>(std::move(cells)));
    return std::make_unique<GroupedBuilderOperation>(std::move(operations));
}

// Records the move as an undo step. Also erases holes whose partners were covered by the moved tiles.
void TilesMover::Record() {
    // Has to be read before the gesture is reset. A drag that came back to its start commits
    // nothing.
    const bool isMoved = _gesture && _way != Coordinate();
    if (isMoved) {
        _gesture->Apply(*_erasingHoles);
        _gesture->Commit("Move tiles");
    }
    _gesture.reset();
    if (isMoved && _erasingHoles->HasErased())
        onHoleLost.Raise();
}

void TilesMover::EndEditing() {
    Record();
    _corners.reset();
    _way = {};
    _isMoving = false;
}

void TilesMover::Cancel() {
    MoveTo(_grabbedAt + _wayBefore); // takes back the current drag, if there is one
    EndEditing();
}

void TilesMover::Draw(BuilderMarks& marks) const {
    if (_corners)
        marks.selections.push_back({.area = Area(), .isMoving = _isMoving});
}

} // namespace warren
