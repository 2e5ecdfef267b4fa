/*
 * Puts single objects into the level and takes them out again, along with whatever that affects.
 * Placing and erasing first run the clearing operations that EntityPlacer returns, then edit the
 * definition, then repair the links. Dropping records the id and hands over to erasing.
 */
#include "builder/operations/PlaceOperation.h"

#include "builder/EditedLevel.h"
#include "builder/EntityPlacer.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "core/Logger.h"

namespace warren {

namespace {

void ApplyAll(const GroupedBuilderOperation::Operations& operations, EditedLevel& level) {
    for (const auto& operation : operations)
        operation->Apply(level);
}

} // namespace

void PlaceOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    if (!definition.IsCoordinateWithinGrid(_object->startCoordinate))
        return;
    // Clear before the id is chosen below, so that an id held only by an erased object can be used
    // again.
    ApplyAll(EntityPlacer::ClearingOperationsForPlace(level, *_object, _shouldFloat), level);

    // Insert a clone, because the next line may change its id and `_object` must stay as it is for
    // another Apply.
    const TileObjectPtr placed = _object->Clone();
    EntityPlacer::AssignFreeIds(level, *placed);
    definition.Insert(placed);
    LinkHelper::DropLooseLinks(level, placed);
    MovementOperations::KeepWithinGrid(level, *placed);
}

EraseOperation::EraseOperation(const TileObject& object, const TileObject* replacement)
    : _object(object.Clone()), _replacement(replacement ? replacement->Clone() : nullptr) {}

void EraseOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    // `_object` is a clone from when the operation was created, so find the object that is in the
    // level now.
    const TileObjectPtr erased = definition.TileObjectWithId(_object->id, false);
    if (!erased)
        return LogWarning(*this, "Attempting to erase null tileObject");
    ApplyAll(EntityPlacer::ClearingOperationsForErase(level, *erased, _replacement.get()), level);

    definition.Remove(*erased);
    if (erased->IsGround())
        definition.UnlinkGroundIds({&erased->id, 1}); // the rest of its group stays linked to switches
    LinkHelper::Unlink(level, erased->id);
    if (erased->IsObstacleType(ObstacleType::Hole))
        definition.UpdateLinkedHoleIdPairs();
}

void DropOperation::Apply(EditedLevel& level) {
    if (!level.definition.TileObjectWithId(_object->id, false))
        return LogWarning(*this, "Attempting to drop null tileObject");
    if (EntityPlacer::FloatsInTheme(level, _object->name))
        return;
    level.droppedIds.insert(_object->id);
    EraseOperation(*_object).Apply(level);
}

} // namespace warren
