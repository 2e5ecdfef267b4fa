#include "builder/options/ChangeKindOperation.h"

#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/PlaceOperation.h"
#include "level/LocalBuilderItemManager.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/ContainerComponent.h"

namespace warren {

namespace {

// Nothing can stand in a hole, nor on ground that breaks.
bool Bears(const EditedLevel& level, const TileObject& object) {
    return !object.IsObstacleType(ObstacleType::Hole) &&
           !(object.IsGround() && level.templates.GetDefaultEntityComponent<DestroyComponent>(object.name));
}

void EraseWhatStandsOn(EditedLevel& level, const TileObject& object) {
    const std::vector<TileObjectPtr> others = level.definition.TileAtCoordinate(object.startCoordinate)->objects;
    for (const TileObjectPtr& other : others) {
        if (other->id != object.id && EntityPlacer::IsGrounded(level, other->name))
            EraseOperation(*other).Apply(level);
    }
}

TileObjectPtr WithKindOf(const EditedLevel& level, const TileObject& object, const TileObject& example) {
    const TileObjectPtr changed = object.Clone();
    changed->name = example.name;
    changed->SetKind(example.Kind());
    if (!level.templates.GetDefaultEntityComponent<ContainerComponent>(example.name))
        changed->containedObject.reset();
    if (!KindRules::LinkRule(level, example))
        changed->linkedObjectIds.clear();
    return changed;
}

} // namespace

void ChangeKindOperation::Change(EditedLevel& level, const TileObjectPtr& object) {
    const TileObjectPtr example = LocalBuilderItemManager::GetTileObject(_toName);
    if (!example || example->name == object->name)
        return;

    if (!Bears(level, *example) && Bears(level, *object))
        EraseWhatStandsOn(level, *object);

    if (object->IsObstacleType(ObstacleType::Hole))
        LinkHelper::Unlink(level, object->id); // nothing else in its family has a partner
    if (example->layer == object->layer) {
        level.definition.Insert(WithKindOf(level, *object, *example));
        level.definition.Remove(*object);
        level.definition.UpdateLinkedHoleIdPairs();
    } else if (object->IsGround()) {
        ChangeKindOperation(*object, "ground").Apply(level); // the only one that bears them
        example->startCoordinate = object->startCoordinate;
        PlaceOperation(*example).Apply(level);
    } else {
        const TileObjectPtr ground = level.definition.TileAtCoordinate(object->startCoordinate)->GroundObject();
        EraseOperation(*object).Apply(level);
        if (ground)
            ChangeKindOperation(*ground, _toName).Apply(level);
    }
}

} // namespace warren
