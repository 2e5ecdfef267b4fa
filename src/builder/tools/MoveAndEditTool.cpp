#include "builder/tools/MoveAndEditTool.h"

#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MoveObjectOperation.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/operations/TileOperations.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/Stroke.h"
#include "level/LocalBuilderItemManager.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

using Button = BuilderPointer::Button;

// What covers land and joins its neighbours.
bool IsLand(const TileObject& object) {
    constexpr std::array Obstacles = {ObstacleType::WallWood, ObstacleType::WallBrick, ObstacleType::WallMetal,
                                      ObstacleType::River, ObstacleType::GroundIce};
    return object.IsGround() ||
           std::ranges::any_of(Obstacles, [&](ObstacleType type) { return object.IsObstacleType(type); });
}

bool IsInLevel(const BuilderPointer& pointer, const LevelDefinition& definition) {
    return !pointer.isOverInterface && definition.IsCoordinateWithinGrid(pointer.cell);
}

} // namespace

// -- In the hand

void MoveAndEditTool::TakeNew(std::string_view entityName) {
    Cancel();
    _held = LocalBuilderItemManager::GetTileObject(entityName);
    if (!_held)
        return;
    _held->id = NewId();
    KindRules::ApplyDefaults(_manager.GetEditedLevel(), *_held);
}

std::string MoveAndEditTool::NewId() const {
    const EditedLevel& level = _manager.GetEditedLevel();
    return TileObject::GenerateId(
        level.random, [&level](std::string_view id) { return level.definition.TileObjectWithId(id, true) != nullptr; });
}

void MoveAndEditTool::PutBack() {
    EndStroke();
    if (_gesture)
        Cancel();
}

TileObjectPtr MoveAndEditTool::TopObjectAt(Coordinate cell) const {
    const std::shared_ptr<Tile>& tile = _manager.Definition().TileAtCoordinate(cell);
    if (!tile || tile->objects.empty())
        return nullptr;
    return *std::ranges::max_element(tile->objects, {}, [](const TileObjectPtr& object) { return object->layer; });
}

bool MoveAndEditTool::PickUp(const BuilderPointer& pointer) {
    const TileObjectPtr object = pointer.isOverInterface ? nullptr : TopObjectAt(pointer.cell);
    if (!object)
        return false;
    _source = object->Clone();
    _held = object->Clone();
    _gesture.emplace(_manager.Begin());
    _gesture->TakeUp(*_source);
    Carry(pointer);
    return true;
}

void MoveAndEditTool::Carry(const BuilderPointer& pointer) {
    _pointer = pointer;
    if (!_held)
        return;
    KindRules::HoldOver(_manager.GetEditedLevel(), *_held, pointer.cell, _held->StartDirection());
    _held->startCoordinate = pointer.cell;
}

bool MoveAndEditTool::CanRotate() const {
    return _held && KindRules::Turns(_manager.GetEditedLevel(), *_held);
}

void MoveAndEditTool::Rotate(Direction direction) {
    if (CanRotate())
        KindRules::HoldOver(_manager.GetEditedLevel(), *_held, _held->startCoordinate, direction);
}

void MoveAndEditTool::PutDown(const BuilderPointer& pointer) {
    Carry(pointer);
    if (!_held)
        return;
    if (IsInLevel(pointer, _manager.Definition()))
        Place(pointer);
    else
        ThrowAway();
    LiftFinger(pointer);
}

// Where it may not stand, what was taken up goes back, and what is new is gone.
void MoveAndEditTool::Place(const BuilderPointer& pointer) {
    if (!KindRules::IsValidPlacement(_manager.GetEditedLevel(), *_held, pointer.cell))
        return Cancel();
    if (_source) {
        MoveObjectOperation move(*_source, *_held);
        _gesture->Restart();
        _gesture->Apply(move);
        _gesture->Commit(move.Description());
        return Cancel();
    }
    const TileObjectPtr placed = _held;
    if (placed->IsObstacleType(ObstacleType::Hole)) {
        PlaceHole(!pointer.isTouch);
    } else {
        Cancel();
        _manager.Do(std::make_unique<PlaceOperation>(*placed));
    }
    onNewEntityPlaced.Raise(*placed);
}

// Holes lead to each other. Whoever uses the mouse gets the second one at once, and both are one step; otherwise it
// finds the one that waits for it.
void MoveAndEditTool::PlaceHole(bool bringsPartner) {
    const std::vector<TileObjectPtr> alone = _manager.Definition().GetUnlinkedHoleObjects();
    const TileObjectPtr placed = std::exchange(_held, nullptr);
    if (!_gesture)
        _gesture.emplace(_manager.Begin());
    PlaceOperation placing(*placed);
    _gesture->Apply(placing);
    if (alone.empty() && bringsPartner) {
        _held = placed->Clone();
        _held->id = NewId();
        return;
    }
    if (!alone.empty()) {
        LinkHolesOperation linking(alone.front()->id, placed->id);
        _gesture->Apply(linking);
    }
    _gesture->Commit(placing.Description());
    Cancel();
}

// A hole takes its partner along.
void MoveAndEditTool::ThrowAway() {
    if (_source) {
        EraseUnlinkedHolesOperation erasing;
        if (_source->IsObstacleType(ObstacleType::Hole))
            _gesture->Apply(erasing);
        _gesture->Commit("Erase: " + _source->ToString());
        onThrownAway.Raise();
    }
    Cancel();
}

void MoveAndEditTool::Erase(Coordinate cell) {
    if (const TileObjectPtr object = TopObjectAt(cell))
        _manager.Do(std::make_unique<EraseOperation>(*object));
}

void MoveAndEditTool::Cancel() {
    _gesture.reset();
    _held = _source = nullptr;
    _lastPainted.reset();
}

// -- As a brush

bool MoveAndEditTool::IsBrush() const {
    return _held && !_source && IsLand(*_held);
}

void MoveAndEditTool::BeginStroke(Coordinate cell) {
    _gesture.emplace(_manager.Begin());
    _lastPainted = cell;
    _hasPainted = true;
    Paint(cell);
}

void MoveAndEditTool::EndStroke() {
    if (!_lastPainted)
        return;
    _gesture->Commit("Paint: " + _held->ToString());
    _gesture.reset();
    _lastPainted.reset();
}

void MoveAndEditTool::PaintTo(Coordinate cell) {
    while (*_lastPainted != cell) {
        _lastPainted = NextCellOfStroke(*_lastPainted, cell);
        Paint(*_lastPainted);
    }
}

void MoveAndEditTool::Paint(Coordinate cell) {
    const EditedLevel& level = _manager.GetEditedLevel();
    const std::shared_ptr<Tile>& tile = level.definition.TileAtCoordinate(cell);
    const bool isThere = tile && std::ranges::any_of(tile->objects, [this](const TileObjectPtr& object) {
                             return object->name == _held->name && object->startRotation == _held->startRotation;
                         });
    if (isThere || !KindRules::IsValidPlacement(level, *_held, cell) || _manager.HasReachedPlacementLimit(_held->name))
        return;
    _held->startCoordinate = cell;
    _held->id = NewId();
    PlaceOperation placing(*_held);
    _gesture->Apply(placing);
}

// -- What the pointer does

// The mouse paints as soon as it is pressed; a finger may still want something else.
void MoveAndEditTool::Press(const BuilderPointer& pointer) {
    _hasPainted = false;
    if (IsBrush() && !pointer.isTouch && pointer.button == Button::Left)
        BeginStroke(pointer.cell);
}

void MoveAndEditTool::BeginDrag(const BuilderPointer& pointer) {
    if (_lastPainted)
        return;
    if (IsBrush())
        BeginStroke(pointer.cell);
    else if (!_held)
        PickUp(pointer);
}

void MoveAndEditTool::Drag(const BuilderPointer& pointer) {
    if (_lastPainted)
        PaintTo(pointer.cell);
    Carry(pointer);
}

void MoveAndEditTool::EndDrag(const BuilderPointer& pointer) {
    if (!_hasPainted)
        PutDown(pointer);
    LiftFinger(pointer);
}

// While one finger carries something, another one may move the view.
bool MoveAndEditTool::WantsDrag(const BuilderPointer& pointer) const {
    if (!pointer.isTouch)
        return IsMoving() || TopObjectAt(pointer.cell);
    const bool isCarriedByOther = _pointer && _pointer->isTouch && _pointer->id != pointer.id;
    return IsMoving() && !isCarriedByOther;
}

// What it held is no longer seen anywhere, until it comes back.
void MoveAndEditTool::LiftFinger(const BuilderPointer& pointer) {
    if (pointer.isTouch)
        _pointer.reset();
}

void MoveAndEditTool::Release(const BuilderPointer&) {
    EndStroke();
}

void MoveAndEditTool::Click(const BuilderPointer& pointer) {
    if (_hasPainted || pointer.button == Button::Middle)
        return;
    if (pointer.button == Button::Right) {
        if (_held)
            Cancel();
        else
            onEditTile.Raise(pointer.cell);
    } else if (IsBrush()) {
        BeginStroke(pointer.cell);
        EndStroke();
    } else if (_held) {
        PutDown(pointer);
    } else if (pointer.alt) {
        Erase(pointer.cell);
    } else if (pointer.isTouch) {
        onEditTile.Raise(pointer.cell);
    } else if (isEditingTile) {
        onLeaveTile.Raise();
    } else {
        PickUp(pointer);
    }
    LiftFinger(pointer);
}

void MoveAndEditTool::Hover(const BuilderPointer& pointer) {
    Carry(pointer);
}

bool MoveAndEditTool::LongPress(const BuilderPointer& pointer) {
    return _held || PickUp(pointer);
}

void MoveAndEditTool::Draw(BuilderMarks& marks) const {
    if (!_held || !_pointer)
        return;
    marks.held.push_back({_held, _pointer->world + Vector2{0, _pointer->lift}, _pointer->isOverInterface});
    if (const PositionalMovement* movement = _held->GetPositionalMovement()) {
        const Vector2 way = {static_cast<float>(movement->vector.x), static_cast<float>(movement->vector.y)};
        marks.paths.push_back({marks.held.back().center, marks.held.back().center + way, movement->Speed(), true});
    }
    const EditedLevel& level = _manager.GetEditedLevel();
    if (!_pointer->isOverInterface && level.definition.IsCoordinateWithinGrid(_pointer->cell))
        marks.cells.push_back({_pointer->cell, KindRules::IsValidPlacement(level, *_held, _pointer->cell)});
}

} // namespace warren
