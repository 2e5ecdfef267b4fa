/*
 * Replaces an object with a clone that has another kind, as long as both kinds share a layer.
 * Otherwise the change is between ground and something on top of it. Going up, the ground becomes
 * plain and the new object is placed on it. Going down, the object is erased and the ground below
 * takes the new kind. Before any of this, objects that would lose their footing are erased.
 */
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

// Whether `other` can stand on `object`. Nothing stands in a hole, and only rabbits and items on breakable ground.
bool Bears(const EditedLevel& level, const TileObject& object, const TileObject& other) {
    // Ground counts as breakable if its kind has a DestroyComponent by default.
    const bool breaks = object.IsGround() && level.templates.GetDefaultEntityComponent<DestroyComponent>(object.name);
    return !object.IsObstacleType(ObstacleType::Hole) && (!breaks || EntityPlacer::StandsOnAnyGround(other));
}

// Erases only what `former` could bear and `ground` can't, so objects that were already out of
// place stay. There must be a tile at the cell of `former`.
void EraseWhatCannotStandOn(EditedLevel& level, const TileObject& former, const TileObject& ground) {
    // Copy the list, because erasing changes the one in the tile.
    const std::vector<TileObjectPtr> others = level.definition.TileAtCoordinate(former.startCoordinate)->objects;
    for (const TileObjectPtr& other : others) {
        if (other->id != former.id && EntityPlacer::IsGrounded(level, other->name) && !Bears(level, ground, *other) &&
            Bears(level, former, *other))
            EraseOperation(*other).Apply(level);
    }
}

TileObjectPtr WithKindOf(const EditedLevel& level, const TileObject& object, const TileObject& example) {
    const TileObjectPtr changed = object.Clone();
    changed->name = example.name;
    changed->SetKind(example.Kind());
    // The clone keeps everything else, but contents and links must go if the new kind can't have
    // them.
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
    const bool staysInPlace = !object->IsGround() && example->layer == object->layer;
    // Check before the first change, so that a refused kind leaves the level untouched.
    if (staysInPlace &&
        !KindRules::IsValidPlacement(level, *WithKindOf(level, *object, *example), object->startCoordinate))
        return;

    EraseWhatCannotStandOn(level, *object, *example);

    if (object->IsObstacleType(ObstacleType::Hole))
        LinkHelper::Unlink(level, object->id); // the new kind can't have a partner
    if (example->layer == object->layer) {
        // The clone has the same id, so links that name the object still fit.
        level.definition.Insert(WithKindOf(level, *object, *example));
        level.definition.Remove(*object);
        level.definition.UpdateLinkedHoleIdPairs();
    } else if (object->IsGround()) {
        // If the ground is already plain, this call returns early because the names match.
        ChangeKindOperation(*object, "ground").Apply(level); // ice and holes can only be on plain ground
        example->startCoordinate = object->startCoordinate;
        PlaceOperation(*example).Apply(level);
    } else {
        // Get the ground before the erase. `object` itself can still be read afterwards, because
        // ObjectOperation::Apply holds a pointer to it.
        const TileObjectPtr ground = level.definition.TileAtCoordinate(object->startCoordinate)->GroundObject();
        EraseOperation(*object).Apply(level);
        example->startCoordinate = object->startCoordinate;
        if (ground)
            ChangeKindOperation(*ground, _toName).Apply(level);
        else
            PlaceOperation(*example).Apply(level);
    }
}

} // namespace warren
