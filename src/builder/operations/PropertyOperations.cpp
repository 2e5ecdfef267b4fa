/*
 * Writes single properties of the object that ObjectOperation::Apply has found. Simple values are
 * set on the object itself, while ids and contents go through LevelDefinition, after other objects
 * have been adjusted.
 */
#include "builder/operations/PropertyOperations.h"

#include "builder/EditedLevel.h"
#include "builder/EntityPlacer.h"

#include <algorithm>

namespace warren {

// A missing property counts as the default. So setting the default is no change, and the property stays missing.

void RotateOperation::Change(EditedLevel&, const TileObjectPtr& object) {
    if (object->StartRotation() != _toRotation)
        object->startRotation = _toRotation;
}

void SetSpeedOperation::Change(EditedLevel&, const TileObjectPtr& object) {
    if (object->Speed() != _toSpeed)
        object->speed = _toSpeed;
}

void SetStartFeatureMaskOperation::Change(EditedLevel&, const TileObjectPtr& object) {
    if (object->StartFeatureMask() != _toMask)
        object->startFeatureMask = _toMask;
}

void SetMusicNoteOperation::Change(EditedLevel&, const TileObjectPtr& object) {
    object->musicNote = _toNote;
}

void SetRotationalMovementOperation::Change(EditedLevel&, const TileObjectPtr& object) {
    object->rotationalMovement = _toMovement;
}

void SetIdOperation::Change(EditedLevel& level, const TileObjectPtr& object) {
    LevelDefinition& definition = level.definition;
    if (definition.TileObjectWithId(_toId, true))
        return;
    // Ends because each pass takes the old id out of the switch it found: renaming a to c turns
    // {a, b} into {c, b}. With equal ids it would never end, but the check above returns first.
    while (const TileObjectPtr linked = definition.GetLinkedSwitch(object->id)) {
        std::vector<std::string> ids = linked->linkedObjectIds;
        std::ranges::replace(ids, object->id, _toId);
        definition.SetLinkedObjectIds(linked, std::move(ids));
    }
    // Rename last, because the loop finds the switches by the old id.
    definition.SetId(object, _toId);
}

void SetContainedObjectOperation::Change(EditedLevel& level, const TileObjectPtr& container) {
    // Emptying a container adds no object, so nothing has to be removed first.
    if (_toObject) {
        if (const auto removal = EntityPlacer::RequiredEntityRemovalOperation(level, _toObject->name))
            removal->Apply(level);
        if (!level.definition.TileObjectWithId(container->id, false))
            return; // the removed object was this container
    }
    level.definition.SetContainedObject(container, _toObject);
}

} // namespace warren
