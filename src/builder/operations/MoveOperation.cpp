/*
 * Moves an object by erasing it and placing its new state. The links are read first, while the
 * object is still in the level.
 */
#include "builder/operations/MoveOperation.h"

#include "builder/EditedLevel.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/PlaceOperation.h"

namespace warren {

void MoveOperation::Apply(EditedLevel& level) {
    LinkContext links;
    links.linkedHoleIdPairs = level.definition.LinkedHoleIdPairs();
    // Only the group of the moved object is passed on, copied by value so that it outlasts the
    // erase.
    if (const LinkedGroundGroup* group = level.definition.GetLinkedGroundGroup(_from->id))
        links.linkedGroundGroupById.Append(group->id) = *group;
    const auto linkedIdsBySwitchId = level.definition.GetLinkedObjectIdsBySwitchId();

    EraseOperation(*_from).Apply(level);
    PlaceOperation(*_to, false, links).Apply(level);
    LinkHelper::RestoreSwitchLinks(level, linkedIdsBySwitchId);
}

} // namespace warren
