/*
 * Checks the edited level for errors and builds the operation that cleans it up. Both checks stop
 * at the first problem and change nothing. RemoveInvalidObjects doesn't change the level either,
 * but returns one grouped operation that the caller has to apply. The check for floating and the
 * cleanup share the same rule for lost ground, so the check names an object that the cleanup would
 * erase.
 */
#include "builder/BuilderValidation.h"

#include "builder/EditedLevel.h"
#include "builder/EntityPlacer.h"
#include "builder/kinds/KindRule.h"
#include "builder/operations/PlaceOperation.h"

#include <utility>

namespace warren {

namespace {

// The object must be part of the level, because its start cell is expected to have a tile.
bool HasLostItsGround(const EditedLevel& level, const TileObject& object) {
    const auto& tile = level.definition.TileAtCoordinate(object.startCoordinate);
    return EntityPlacer::IsGrounded(level, object.name) && !tile->GroundObject() &&
           !EntityPlacer::FloatsInTheme(level, object.name);
}

// Whether the catalogue doesn't know the object's kind. Such objects have no entity.
bool IsUnknown(const TileObject& object) {
    return object.type == TileObjectType::None;
}

// Removes double links from a switch to the same block of ground. Older levels can have such links, which cancel each
// other.
class GatherBlocksOperation final : public BuilderOperation {
public:
    std::string Description() const override { return "Gather blocks"; }
    void Apply(EditedLevel& level) override {
        // The loop runs over its own map of the blocks, since the level's groups are written back
        // meanwhile.
        for (const auto& [id, block] : OrderedMap(level.definition.LinkedGroundGroupById()))
            level.definition.UpdateLinkedGroundGroup(id, block.groundObjectIds, block.positionalMovement);
    }
};

} // namespace

std::optional<BuilderValidationError> FindValidationError(const EditedLevel& level) {
    for (const auto& [object, container] : level.definition.TileObjects(false)) {
        if (KindRules::MissesLink(level, *object))
            return BuilderValidationError{"MUST_BE_LINKED", object->name, object->id};
        if (EntityPlacer::BlocksGate(level, *object, object->startCoordinate))
            return BuilderValidationError{"Errors/BLOCKS_GATE", object->name, object->id};
        // A blocked gate is reported with the object in front of it, a gate without ground in
        // front with the gate itself.
        if (object->IsObstacleType(ObstacleType::PortalWall) && !EntityPlacer::HasDoorstep(level, *object))
            return BuilderValidationError{"Errors/GATE_WITHOUT_GROUND", object->name, object->id};
    }
    const OrderedMap<int32_t> countByName = level.definition.ObjectCountByName();
    for (const std::string& name : level.requiredEntityNames) {
        if (!countByName.Find(name))
            return BuilderValidationError{"Errors/OBJECT_MISSING", name, ""};
    }
    return {};
}

std::optional<BuilderValidationError> FindObjectThatCannotFloat(const EditedLevel& level) {
    for (const auto& [object, container] : level.definition.TileObjects(false)) {
        // Unknown objects are skipped here, although the cleanup erases them too, because this
        // error is only about floating.
        if (!IsUnknown(*object) && HasLostItsGround(level, *object))
            return BuilderValidationError{"Errors/CANNOT_FLOAT", object->name, object->id};
    }
    return {};
}

std::unique_ptr<BuilderOperation> RemoveInvalidObjects(const EditedLevel& level) {
    GroupedBuilderOperation::Operations changes;
    for (const auto& [object, container] : level.definition.TileObjects(false)) {
        if (IsUnknown(*object) || HasLostItsGround(level, *object))
            changes.push_back(std::make_unique<EraseOperation>(*object));
    }
    // Added even if nothing is erased. If it changes nothing either, BuilderManager::Do records no
    // step.
    changes.push_back(std::make_unique<GatherBlocksOperation>());
    return std::make_unique<GroupedBuilderOperation>(std::move(changes));
}

} // namespace warren
