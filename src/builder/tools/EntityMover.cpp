#include "builder/tools/EntityMover.h"

#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MoveObjectOperation.h"
#include "builder/operations/PlaceOperation.h"
#include "builder/tools/BuilderMarks.h"
#include "builder/tools/LandBrush.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/ILevelEntityTracker.h"

#include <utility>

namespace warren {

void EntityMover::TakeNew(std::string_view entityName) {
    Cancel();
    if (_manager.HasReachedPlacementLimit(entityName)) // checked after Cancel(), which puts back what was held
        return;
    _held = LocalBuilderItemManager::GetTileObject(entityName);
    if (!_held)
        return;
    _held->id = EntityPlacer::FreeIdFor(_manager.GetEditedLevel(), *_held);
    KindRules::ApplyTileObjectDefaults(_manager.GetEditedLevel(), *_held);
}

void EntityMover::PickUp(const TileObject& object, const BuilderPointer& pointer) {
    _source = object.Clone();
    _held = object.Clone();
    if (const LinkedGroundGroup* block = _manager.Definition().GetLinkedGroundGroup(object.id))
        _wayOfBlock = block->positionalMovement;
    _gesture.emplace(_manager.Begin());
    _gesture->TakeUp(*_source);
    Carry(pointer);
}

bool EntityMover::TakeCopy(const TileObject& object, const BuilderPointer& pointer) {
    if (!MayRepeat(object))
        return false;
    Cancel();
    HoldCopy(object);
    Carry(pointer);
    return true;
}

// Whether the level can have another object like this. Holes can't be copied, because they come in pairs.
bool EntityMover::MayRepeat(const TileObject& object) const {
    return !object.IsObstacleType(ObstacleType::Hole) && !_manager.GetEditedLevel().Requires(object.name) &&
           !_manager.HasReachedPlacementLimit(object.name);
}

void EntityMover::HoldCopy(const TileObject& object) {
    _held = object.Clone();
    _held->id = EntityPlacer::FreeIdFor(_manager.GetEditedLevel(), *_held);
    DropExcessContents();
}

void EntityMover::Carry(const BuilderPointer& pointer) {
    _pointer = pointer;
    if (!_held)
        return;
    KindRules::HoldOver(_manager.GetEditedLevel(), *_held, pointer.cell, _held->StartDirection());
    _held->startCoordinate = pointer.cell;
}

bool EntityMover::CanRotate() const {
    return _held && KindRules::Turns(_manager.GetEditedLevel(), *_held);
}

void EntityMover::Rotate(Direction direction) {
    if (CanRotate())
        KindRules::HoldOver(_manager.GetEditedLevel(), *_held, _held->startCoordinate, direction);
}

bool EntityMover::IsOverLevel(const BuilderPointer& pointer) const {
    return !pointer.isOverInterface && _manager.Definition().IsCoordinateWithinGrid(pointer.cell);
}

void EntityMover::PutDown(const BuilderPointer& pointer) {
    Carry(pointer);
    if (!_held)
        return;
    if (IsOverLevel(pointer))
        Place(pointer);
    else
        ThrowAway();
}

void EntityMover::PutDownCopy(const BuilderPointer& pointer) {
    const TileObjectPtr copy = _held ? _held->Clone() : nullptr;
    PutDown(pointer);
    if (copy && !_held && IsOverLevel(pointer) && MayRepeat(*copy))
        HoldCopy(*copy);
}

// Whether the held object can be placed on the cell. Checks the limit again, because undo or redo may have added
// objects after the player picked this one up.
bool EntityMover::MayStandAt(Coordinate cell) const {
    const EditedLevel& level = _manager.GetEditedLevel();
    return KindRules::IsValidPlacement(level, *_held, cell) && EntityPlacer::CanBeEntered(level, *_held, cell) &&
           (_source || !_manager.HasReachedPlacementLimit(_held->name));
}

void EntityMover::DropExcessContents() {
    if (!_source && _held->containedObject && _manager.HasReachedPlacementLimit(_held->containedObject->name))
        _held->containedObject.reset();
}

// Places the held object. If that isn't possible, an object from the level goes back to its cell, and a new one is
// deleted. Land also goes back if the cell already has the same land. Otherwise a double click would leave a gap where
// the first click picked the land up.
void EntityMover::Place(const BuilderPointer& pointer) {
    const bool isLost =
        _source && LandBrush::IsLand(*_held) && LandBrush::IsThere(_manager.Definition(), *_held, pointer.cell);
    if (isLost)
        return Cancel();
    if (!MayStandAt(pointer.cell)) {
        Cancel();
        return onRefused.Raise();
    }
    DropExcessContents();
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

// Places a hole and links it to another hole without a partner. If there is no such hole, a mouse user gets the partner
// in hand immediately, and both holes form one undo step; on touch screens the player takes it from the toolbox.
void EntityMover::PlaceHole(bool bringsPartner) {
    const std::vector<TileObjectPtr> alone = _manager.Definition().GetUnlinkedHoleObjects();
    const TileObjectPtr placed = std::exchange(_held, nullptr);
    if (!_gesture)
        _gesture.emplace(_manager.Begin());
    PlaceOperation placing(*placed);
    _gesture->Apply(placing);
    if (alone.empty() && bringsPartner) {
        _gesture->isInHand = true;
        _held = placed->Clone();
        _held->id = EntityPlacer::FreeIdFor(_manager.GetEditedLevel(), *_held);
        return;
    }
    if (!alone.empty()) {
        LinkHolesOperation linking(alone.front()->id, placed->id);
        _gesture->Apply(linking);
    }
    _gesture->Commit(placing.Description());
    Cancel();
}

// Deletes the held object, and if it's a hole of the level, its partner, too.
void EntityMover::ThrowAway() {
    if (_source) {
        const std::string partnerId = _source->linkedObjectIds.empty() ? "" : _source->linkedObjectIds.front();
        const TileObjectPtr partner = _manager.Definition().TileObjectWithId(partnerId, false);
        if (partner && _source->IsObstacleType(ObstacleType::Hole)) {
            EraseOperation erasing(*partner);
            _gesture->Apply(erasing);
        }
        _gesture->Commit("Erase: " + _source->ToString());
        onThrownAway.Raise();
    }
    Cancel();
}

void EntityMover::Cancel() {
    _gesture.reset();
    _held = _source = nullptr;
    _wayOfBlock.reset();
}

void EntityMover::PutBack() {
    if (_gesture)
        Cancel();
}

// Hides the held object until a finger touches the level again.
void EntityMover::LiftFinger(const BuilderPointer& pointer) {
    if (pointer.isTouch)
        _pointer.reset();
}

bool EntityMover::IsCarriedByOtherFinger(const BuilderPointer& pointer) const {
    return _held && _pointer && _pointer->isTouch && _pointer->id != pointer.id;
}

void EntityMover::Draw(BuilderMarks& marks) const {
    if (!_held || !_pointer)
        return;
    const Coordinate cell = _pointer->cell;
    const Vector2 center = _pointer->world + Vector2{0, _pointer->lift};
    const bool isOverLevel = IsOverLevel(*_pointer);
    const bool isValid = isOverLevel && MayStandAt(cell);
    marks.held.push_back(
        {_held, center, LevelGrid::CenterForCoordinate(cell), _pointer->isOverInterface, isOverLevel, isValid});
    if (const PositionalMovement* movement = _wayOfBlock ? &*_wayOfBlock : _held->GetPositionalMovement())
        marks.paths.push_back({center, center + movement->vector.ToVector2(), movement->Speed(), true});
    if (isOverLevel)
        marks.cells.push_back({cell, isValid});
}

} // namespace warren
