#include "builder/operations/PlaceOperation.h"

#include "builder/EditedLevel.h"
#include "builder/EntityPlacer.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"

namespace warren {

namespace {

void ApplyAll(const GroupedBuilderOperation::Operations& operations, EditedLevel& level) {
    for (const auto& operation : operations)
        operation->Apply(level);
}

} // namespace

PlaceOperation::PlaceOperation(const TileObject& object, bool shouldFloat, std::optional<LinkContext> linkContext)
    : _object(object.Clone()), _shouldFloat(shouldFloat), _linkContext(std::move(linkContext)) {}

void PlaceOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    if (!definition.IsCoordinateWithinGrid(_object->startCoordinate))
        return;
    ApplyAll(EntityPlacer::ClearingOperationsForPlace(level, *_object, _shouldFloat), level);

    const TileObjectPtr placed = _object->Clone();
    EntityPlacer::AssignFreeIds(level, *placed);
    definition.Insert(placed);
    if (_linkContext) {
        if (!_linkContext->linkedGroundGroupById.IsEmpty()) {
            const LinkedGroundGroup& group = _linkContext->linkedGroundGroupById.begin()->second;
            definition.LinkGroundIds(group.groundObjectIds, placed->id, group.positionalMovement, level.random);
        }
        if (!_linkContext->linkedHoleIdPairs.empty())
            definition.RestoreLinkedHoleIdPairs(_linkContext->linkedHoleIdPairs);
    }
    LinkHelper::DropLooseLinks(level, placed);
    MovementOperations::KeepWithinGrid(level, *placed);
}

EraseOperation::EraseOperation(const TileObject& object, const TileObject* replacement)
    : _object(object.Clone()), _replacement(replacement ? replacement->Clone() : nullptr) {}

void EraseOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    const TileObjectPtr erased = definition.TileObjectWithId(_object->id, false);
    if (!erased)
        return;
    ApplyAll(EntityPlacer::ClearingOperationsForErase(level, *erased, _replacement.get()), level);

    definition.Remove(*erased);
    LinkHelper::Unlink(level, erased->id);
    if (erased->IsObstacleType(ObstacleType::Hole))
        definition.UpdateLinkedHoleIdPairs();
    if (erased->IsGround())
        definition.UnlinkGroundIds({&erased->id, 1});
}

void DropOperation::Apply(EditedLevel& level) {
    if (!EntityPlacer::FloatsInTheme(level, _object->name))
        EraseOperation(*_object).Apply(level);
}

} // namespace warren
