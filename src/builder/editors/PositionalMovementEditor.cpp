/*
 * Turns drags, clicks and a chosen speed into changes of one object's movement, and draws the
 * result. During a drag, the level stays as it is and only `_draggedEnd` follows the pointer;
 * `GetEnd` prefers it to the stored movement, so `Draw` shows the new path before the level has
 * it. `EndDrag` and `Click` then write the path through `UpdatePositionalMovement`, and
 * `SetMovement` hands each change to the manager as an operation. The object is looked up anew on
 * each use, because it may be gone.
 */
#include "builder/editors/PositionalMovementEditor.h"

#include "builder/operations/MovementOperations.h"
#include "builder/tools/BuilderMarks.h"
#include "simulation/ILevelEntityTracker.h"

namespace warren {

// Null if the object doesn't move.
const PositionalMovement* PositionalMovementEditor::Movement() const {
    const TileObjectPtr object = Object();
    return object && Definition().HasPositionalMovement(*object) ? Definition().GetPositionalMovement(*object)
                                                                 : nullptr;
}

std::optional<PositionalMovementEditor::End> PositionalMovementEditor::GetEnd() const {
    const TileObjectPtr object = Object();
    if (!object)
        return {};
    const PositionalMovement* movement = Movement();
    const Coordinate start = object->startCoordinate;
    // While a drag is on, its cell counts, even if the object has no movement yet. Held over the
    // start cell, it gives no end, just as for an object that doesn't move.
    const Coordinate end = _draggedEnd.value_or(movement ? movement->EndCoordinate(start) : start);
    if (end == start)
        return {};
    return End{.cell = end, .speed = movement ? movement->Speed() : 1};
}

// Whether the path can end on this cell: it must be in the object's row or column, and everything that moves with the
// object must stay within the grid.
bool PositionalMovementEditor::IsAllowed(Coordinate cell) const {
    const TileObjectPtr object = Object();
    if (!object)
        return false;
    // `min` is included and `max` isn't: with x from 0 to 8, the cells 0 to 7 are allowed.
    const auto [min, max] = Definition().GetPositionalMovementExtents(*object);
    const Coordinate start = object->startCoordinate;
    return (cell.y == start.y && cell.x >= min.x && cell.x < max.x) ||
           (cell.x == start.x && cell.y >= min.y && cell.y < max.y);
}

void PositionalMovementEditor::Drag(const BuilderPointer& pointer) {
    if (!IsAllowed(pointer.cell))
        return;
    _draggedEnd = pointer.cell;
    _isEditingSpeed = false;
}

void PositionalMovementEditor::EndDrag(const BuilderPointer&) {
    // Clears the drag first, so that it is over even if the end is rejected.
    const std::optional<Coordinate> end = std::exchange(_draggedEnd, std::nullopt);
    if (end && IsAllowed(*end)) // checked again, because an undo during the drag may have changed the level
        UpdatePositionalMovement(*end);
}

void PositionalMovementEditor::Click(const BuilderPointer& pointer) {
    // The end is compared before `IsAllowed` is asked, since an allowed end would otherwise just
    // be set again and the speed could never be opened.
    const std::optional<End> end = GetEnd();
    if (pointer.button == BuilderPointer::Button::Right)
        EndEditing();
    else if (end && end->cell == pointer.cell)
        _isEditingSpeed = true;
    else if (IsAllowed(pointer.cell))
        UpdatePositionalMovement(pointer.cell);
    else
        EndEditing();
}

void PositionalMovementEditor::UpdatePositionalMovement(Coordinate cell) {
    _isEditingSpeed = false;
    // Callers have checked `IsAllowed`, so the object exists. From (2, 3) to (5, 3), the way is
    // (3, 0); on the object's own cell it is zero, which removes the movement.
    const Coordinate way = cell - Object()->startCoordinate;
    if (way == Coordinate()) {
        SetMovement({});
        return;
    }
    // An existing movement is copied, so that a new end keeps its speed.
    PositionalMovement movement = Movement() ? *Movement() : PositionalMovement(way);
    movement.vector = way;
    SetMovement(movement);
}

void PositionalMovementEditor::ChooseSpeed(int32_t speed) {
    _isEditingSpeed = false;
    if (!Movement())
        return;
    PositionalMovement movement = *Movement();
    movement.speed = speed;
    SetMovement(movement);
}

void PositionalMovementEditor::SetMovement(std::optional<PositionalMovement> movement) {
    Manager().Do(MovementOperations::SetMovement(*Object(), movement));
}

void PositionalMovementEditor::Draw(BuilderMarks& marks) const {
    const TileObjectPtr object = Object();
    if (!object)
        return;
    const auto [min, max] = Definition().GetPositionalMovementExtents(*object);
    const Coordinate start = object->startCoordinate;
    for (int32_t x = min.x; x < max.x; ++x)
        marks.reachableCells.emplace_back(x, start.y);
    for (int32_t y = min.y; y < max.y; ++y) {
        // The row has already added the start cell.
        if (y != start.y)
            marks.reachableCells.emplace_back(start.x, y);
    }

    // Show the new path for everything that moves with the object.
    const LinkedGroundGroup* group = Definition().GetLinkedGroundGroup(object->id);
    const std::optional<End> end = GetEnd();
    for (const TileObjectPtr& moved :
         group ? Definition().TileObjectsWithIds(group->groundObjectIds) : std::vector{object}) {
        const Vector2 from = LevelGrid::CenterForCoordinate(moved->startCoordinate);
        // Replaces the stored path from this cell, if `marks` has one. Without an end, it is only
        // removed.
        std::erase_if(marks.paths, [from](const BuilderMarks::Path& path) { return path.from == from; });
        if (end)
            marks.paths.push_back({from, from + (end->cell - start).ToVector2(), end->speed, true});
    }
}

} // namespace warren
