/*
 * Passes pointer events on to helpers: _mover holds one object, _brush paints land, _tiles selects
 * and moves tiles, and _stretcher, if there is one, has handles to drag. BeginDrag() starts at
 * most one action by a fixed priority; Drag() and EndDrag() then ask the helpers which of them is
 * active, so no mode is stored here. _hasPainted lasts from one press to the next and keeps a
 * press that painted from also counting as a click or putting down the held land.
 */
#include "builder/tools/MoveAndEditTool.h"

#include "builder/operations/PlaceOperation.h"

namespace warren {

using Button = BuilderPointer::Button;

// -- The held object

void MoveAndEditTool::TakeNew(std::string_view entityName) {
    // Leaves out the mover, because its own TakeNew() cancels what it holds.
    CancelGestures();
    _mover.TakeNew(entityName);
}

void MoveAndEditTool::PutDown(const BuilderPointer& pointer) {
    _mover.PutDown(pointer);
    // Forgets where the finger was. Otherwise an object taken later would be drawn there before a
    // finger touches the level again.
    _mover.LiftFinger(pointer);
}

void MoveAndEditTool::PutBack() {
    // Unlike Cancel(), this commits what the brush has painted so far. Only an object from the
    // level goes back to its cell; a new one stays in hand.
    _brush.End();
    _tiles.EndEditing();
    if (_stretcher)
        _stretcher->Commit();
    _mover.PutBack();
}

// Land that was picked up from the level isn't painted: it moves as a single object.
bool MoveAndEditTool::IsBrush() const {
    return _mover.IsNew() && LandBrush::IsLand(*_mover.Held());
}

// The held object needs one placement itself, so with exactly 1 left, no second one could follow.
// Holes don't count, because they come in pairs.
bool MoveAndEditTool::CanPlaceSeveral() const {
    return _mover.IsNew() && !_mover.Held()->IsObstacleType(ObstacleType::Hole) &&
           _manager.PlacementsLeft(_mover.Held()->name) > 1;
}

bool MoveAndEditTool::IsUnderLand() const {
    if (!IsMoving() || _mover.Held()->layer != TileLayer::WaterSurface)
        return false;
    // The mover keeps startCoordinate at the cell below the pointer, so this is the tile over
    // which the object is held.
    const std::shared_ptr<Tile>& tile = _manager.Definition().TileAtCoordinate(_mover.Held()->startCoordinate);
    return tile && tile->GroundObject();
}

// The topmost visible object on the cell. Objects of unknown kinds have no entity, so they are invisible.
TileObjectPtr MoveAndEditTool::TopObjectAt(const BuilderPointer& pointer) const {
    const std::shared_ptr<Tile>& tile = _manager.Definition().TileAtCoordinate(pointer.cell);
    TileObjectPtr top;
    if (pointer.isOverInterface || !tile)
        return top;
    for (const TileObjectPtr& object : tile->objects) {
        // Of several objects on the same layer, the first one wins, because a later one must be on
        // a higher layer to replace it.
        if (object->type != TileObjectType::None && (!top || object->layer > top->layer))
            top = object;
    }
    return top;
}

bool MoveAndEditTool::PickUp(const BuilderPointer& pointer) {
    const TileObjectPtr object = TopObjectAt(pointer);
    if (!object)
        return false;
    _tiles.EndEditing(); // may erase the object, if it's a hole whose partner the moved tiles cover
    // `object` stays non-null even after it was erased from the level, so only a lookup by id
    // shows whether it's still there.
    const bool isThere = _manager.Definition().TileObjectWithId(object->id, false) != nullptr;
    // If the level can't have another such object, TakeCopy() returns false, and the object itself
    // is picked up in spite of the command key.
    if (isThere && !(pointer.command && _mover.TakeCopy(*object, pointer)))
        _mover.PickUp(*object, pointer);
    return true;
}

void MoveAndEditTool::Erase(const BuilderPointer& pointer) {
    if (const TileObjectPtr object = TopObjectAt(pointer))
        _manager.Do(std::make_unique<EraseOperation>(*object));
}

void MoveAndEditTool::Cancel() {
    CancelGestures();
    _mover.Cancel();
}

void MoveAndEditTool::CancelGestures() {
    _brush.Cancel();
    _tiles.Cancel();
    if (_stretcher)
        _stretcher->CancelDrag();
}

// -- Stretching

void MoveAndEditTool::DisplayTileStretcher(const std::string& objectId) {
    RemoveTileStretcher();
    // Looked up only after the previous stretcher has committed, so that its changes are taken
    // into account.
    const TileObjectPtr object = _manager.Definition().TileObjectWithId(objectId, false);
    if (object && TileStretcher::CanStretch(_manager, *object))
        _stretcher.emplace(_manager, objectId);
}

void MoveAndEditTool::RemoveTileStretcher() {
    if (_stretcher)
        _stretcher->Commit();
    _stretcher.reset();
}

// -- Pointer events

// The mouse paints immediately. A finger doesn't, because its press may still become a long press or a pan.
void MoveAndEditTool::Press(const BuilderPointer& pointer) {
    _hasPainted = false;
    // Shift is left to BeginDrag(), which starts a selection with it.
    const bool isPlain = pointer.button == Button::Left && !pointer.alt && !pointer.shift;
    if (!IsBrush() || pointer.isTouch || !isPlain)
        return;
    _brush.Begin(*_mover.Held(), pointer.cell);
    _hasPainted = true;
}

// A finger only drags a handle, or an object that the player holds and no other finger carries. Otherwise it pans the
// view.
bool MoveAndEditTool::WantsDrag(const BuilderPointer& pointer) const {
    if (_stretcher && _stretcher->HasHandleAt(pointer))
        return true;
    if (pointer.isTouch)
        return IsMoving() && !_mover.IsCarriedByOtherFinger(pointer);
    // With the mouse, the view thus pans only from a cell without a visible object or selected
    // tiles, while nothing is held and shift isn't pressed.
    return IsMoving() || pointer.shift || _tiles.Contains(pointer.cell) || TopObjectAt(pointer);
}

void MoveAndEditTool::BeginDrag(const BuilderPointer& pointer) {
    // The press or a long press may have started an action already, which this drag continues.
    if (_brush.IsPainting() || _tiles.IsSelecting() || _tiles.IsMoving())
        return;
    if (_stretcher && _stretcher->HasHandleAt(pointer)) {
        _stretcher->Grab(pointer);
    } else if (pointer.shift) {
        // Drag() carries the held object in every case, so it would follow the pointer during the
        // selection if it weren't given up here.
        _mover.Cancel();
        _tiles.BeginSelect(pointer);
    } else if (IsBrush()) {
        // Reached by a finger that moves before its press becomes a long press, since Press()
        // doesn't paint for touch.
        _brush.Begin(*_mover.Held(), pointer.cell);
        _hasPainted = true;
    } else if (!IsMoving() && _tiles.Contains(pointer.cell)) {
        _tiles.BeginMove(pointer.cell, pointer.command);
    } else if (!IsMoving()) {
        PickUp(pointer);
    }
}

void MoveAndEditTool::Drag(const BuilderPointer& pointer) {
    if (_stretcher && _stretcher->IsGrabbed())
        _stretcher->Drag(pointer);
    else if (_tiles.IsSelecting())
        _tiles.SelectTo(pointer);
    else if (_tiles.IsMoving())
        _tiles.MoveTo(pointer.cell);
    else if (_brush.IsPainting())
        _brush.PaintTo(pointer.cell);
    // Also runs while the brush paints, so that the held land stays below the pointer. If nothing
    // is held, it only remembers the pointer.
    _mover.Carry(pointer);
}

// After painting, none of the branches applies: Release() has already ended the stroke, and
// _hasPainted keeps the land in hand for the next one.
void MoveAndEditTool::EndDrag(const BuilderPointer& pointer) {
    if (_stretcher && _stretcher->IsGrabbed())
        _stretcher->LetGo();
    else if (_tiles.IsSelecting())
        _tiles.EndSelect(pointer);
    else if (_tiles.IsMoving())
        _tiles.EndMove();
    else if (!_hasPainted)
        _mover.PutDown(pointer);
    _mover.LiftFinger(pointer);
}

void MoveAndEditTool::Release(const BuilderPointer&) {
    _brush.End();
}

void MoveAndEditTool::Click(const BuilderPointer& pointer) {
    // The stroke was the whole effect of this press, and Release() has committed it.
    if (_hasPainted)
        return;
    _tiles.EndEditing();
    if (pointer.button == Button::Left)
        ClickLeft(pointer);
    else if (pointer.button == Button::Right && IsMoving())
        Cancel();
    else if (pointer.button == Button::Right)
        onEditTile.Raise(pointer.cell);
    _mover.LiftFinger(pointer);
}

void MoveAndEditTool::ClickLeft(const BuilderPointer& pointer) {
    const bool isErasing = pointer.alt && !pointer.command;
    if (IsMoving()) {
        if (isErasing)
            return; // an object in hand must be put down first
        if (IsBrush()) {
            _mover.Carry(pointer); // moves the held land to the tapped cell, because no Hover() comes before a tap
            // A stroke of one cell, with its own undo step. The brush places clones, so the land
            // stays in hand for the next click.
            _brush.Begin(*_mover.Held(), pointer.cell);
            _brush.End();
        } else if (pointer.command) {
            _mover.PutDownCopy(pointer);
        } else {
            _mover.PutDown(pointer);
        }
    } else if (isErasing) {
        Erase(pointer);
    } else if (pointer.isTouch) {
        // A tap doesn't pick up anything; fingers do that with a long press.
        onEditTile.Raise(pointer.cell);
    } else if (isEditingTile) {
        onLeaveTile.Raise();
    } else {
        PickUp(pointer);
    }
}

void MoveAndEditTool::Hover(const BuilderPointer& pointer) {
    if (_stretcher)
        _stretcher->Hover(pointer);
    _mover.Carry(pointer);
}

// A long press with a finger picks up an object, except on a handle, which is about to be dragged. With the mouse, it
// picks up nothing. If the player already holds an object, releasing the button puts it down.
BuilderTool::LongPressResult MoveAndEditTool::LongPress(const BuilderPointer& pointer) {
    if (!pointer.isTouch)
        return IsMoving() && !IsBrush() ? LongPressResult::Holds : LongPressResult::Ignored;
    if (isEditingTile || (_stretcher && _stretcher->HasHandleAt(pointer)))
        return LongPressResult::Ignored;
    if (IsBrush()) {
        _brush.Begin(*_mover.Held(), pointer.cell);
        // Keeps EndDrag() from putting the land down when the finger is lifted.
        _hasPainted = true;
        return LongPressResult::Holds;
    }
    if (!IsMoving() && _tiles.Contains(pointer.cell)) {
        _tiles.BeginMove(pointer.cell, false);
        return LongPressResult::Holds;
    }
    // PickUp() is called only if nothing is held. If it finds no object either, the long press
    // zooms.
    return IsMoving() || PickUp(pointer) ? LongPressResult::Holds : LongPressResult::Zooms;
}

BuilderTool::LongPressResult MoveAndEditTool::LongPress(const BuilderPointer& first, const BuilderPointer& second) {
    // Two fingers select tiles, so a held object is given up first: it goes back to its cell, or
    // is deleted if it's new.
    _mover.Cancel();
    _tiles.BeginSelect(first, second);
    return LongPressResult::Holds;
}

bool MoveAndEditTool::IsCarrying() const {
    // Land in hand doesn't count by itself, only while a stroke is being painted.
    return (IsMoving() && !IsBrush()) || _brush.IsPainting() || _tiles.IsSelecting() || _tiles.IsMoving() ||
           (_stretcher && _stretcher->IsGrabbed());
}

void MoveAndEditTool::Draw(BuilderMarks& marks) const {
    _tiles.Draw(marks);
    if (_stretcher)
        _stretcher->Draw(marks);
    // The brush adds no marks of its own: the painted land is already in the level, and the mover
    // draws the piece in hand.
    _mover.Draw(marks);
}

} // namespace warren
