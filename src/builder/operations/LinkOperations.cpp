/*
 * Changes the links of switches and holes, and saves and restores them around edits that remove
 * objects. A switch link is stored only in the switch, but a hole link is stored in both holes, so
 * both sides must change together. After hole links change, `UpdateLinkedHoleIdPairs` has to run
 * to bring the level's list of pairs up to date. `AllLinks` must be called before the edit, and
 * `Restore` after the objects are placed again.
 */
#include "builder/operations/LinkOperations.h"

#include "builder/EditedLevel.h"

#include <algorithm>

namespace warren {

void SetLinkedObjectIdsOperation::Change(EditedLevel& level, const TileObjectPtr& object) {
    // Leave out ids without an object: a copy can disappear while the player is still stretching its original.
    std::erase_if(_toIds, [&](const std::string& id) { return !level.definition.TileObjectWithId(id, false); });
    level.definition.SetLinkedObjectIds(object, _toIds);
    if (object->IsObstacleType(ObstacleType::Hole))
        level.definition.UpdateLinkedHoleIdPairs();
}

void LinkHolesOperation::Apply(EditedLevel& level) {
    LevelDefinition& definition = level.definition;
    const TileObjectPtr first = definition.TileObjectWithId(_firstId, false);
    const TileObjectPtr second = definition.TileObjectWithId(_secondId, false);
    const auto isHole = [](const TileObjectPtr& object) {
        return object && object->IsObstacleType(ObstacleType::Hole);
    };
    // A missing object fails `isHole` too. Without the last check, a hole could become its own
    // partner.
    if (!isHole(first) || !isHole(second) || first == second)
        return;
    // Unlinking must come first, as it would otherwise remove the new links again: `Unlink` for
    // the first hole erases its id from every list, including that of the second.
    LinkHelper::Unlink(level, _firstId);
    LinkHelper::Unlink(level, _secondId);
    definition.SetLinkedObjectIds(first, {_secondId});
    definition.SetLinkedObjectIds(second, {_firstId});
    definition.UpdateLinkedHoleIdPairs();
}

void LinkHelper::Unlink(EditedLevel& level, std::string_view objectId) {
    // Several switches can list the same object. Each pass erases the id from one of them, so the
    // loop ends when none is left.
    while (const TileObjectPtr linked = level.definition.GetLinkedSwitch(objectId)) {
        std::vector<std::string> ids = linked->linkedObjectIds;
        std::erase(ids, objectId);
        level.definition.SetLinkedObjectIds(linked, std::move(ids));
    }
}

void LinkHelper::DropLooseLinks(EditedLevel& level, const TileObjectPtr& object) {
    const bool isHole = object->IsObstacleType(ObstacleType::Hole);
    std::vector<std::string> ids = object->linkedObjectIds;
    std::erase_if(ids, [&](const std::string& id) {
        const TileObjectPtr other = level.definition.TileObjectWithId(id, false);
        // A hole keeps its link only if the other hole links back to it and to nothing else. If H3
        // is a copy of H1, it lists H2, but H2 lists H1, so H3 loses the link.
        return !other || (isHole && other->linkedObjectIds != std::vector{object->id});
    });
    // Ids are only ever removed, so an equal size means that nothing changed.
    if (ids.size() == object->linkedObjectIds.size())
        return;
    level.definition.SetLinkedObjectIds(object, std::move(ids));
    if (isHole)
        level.definition.UpdateLinkedHoleIdPairs();
}

LinkHelper::Links LinkHelper::AllLinks(const EditedLevel& level) {
    return {level.definition.GetLinkContext(), level.definition.GetLinkedObjectIdsBySwitchId()};
}

void LinkHelper::Restore(EditedLevel& level, const Links& links) {
    LevelDefinition& definition = level.definition;

    definition.RestoreLinkContext(links.context);
    definition.UpdateLinkedHoleIdPairs();
    for (const auto& [switchId, formerIds] : links.linkedObjectIdsBySwitchId) {
        if (const TileObjectPtr linked = definition.TileObjectWithId(switchId, false))
            definition.SetLinkedObjectIds(linked, formerIds);
    }
    // A group that had shrunk to one ground was dissolved, and its path became that of the ground. Restore such groups.
    for (const auto& [groupId, group] : links.context.linkedGroundGroupById)
        definition.UpdateLinkedGroundGroup(groupId, group.groundObjectIds, group.positionalMovement);
    // This needs its own loop after all lists are restored. If A were checked before its partner B
    // had its list back, the link would look one-sided and be dropped.
    for (const auto& [switchId, formerIds] : links.linkedObjectIdsBySwitchId) {
        if (const TileObjectPtr linked = definition.TileObjectWithId(switchId, false))
            DropLooseLinks(level, linked);
    }
}

} // namespace warren
