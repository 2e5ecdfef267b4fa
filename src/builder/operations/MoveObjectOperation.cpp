/*
 * Moves an object by erasing it and placing its new state, with all links saved before the erase
 * and restored after. The path is checked last, when the object is back in its group.
 */
#include "builder/operations/MoveObjectOperation.h"

#include "builder/EditedLevel.h"
#include "builder/operations/LinkOperations.h"
#include "builder/operations/MovementOperations.h"
#include "builder/operations/PlaceOperation.h"

namespace warren {

void MoveObjectOperation::Apply(EditedLevel& level) {
    const LinkHelper::Links links = LinkHelper::AllLinks(level);
    EraseOperation(*_from).Apply(level);
    PlaceOperation(*_to).Apply(level);
    LinkHelper::Restore(level, links);
    if (const TileObjectPtr moved = level.definition.TileObjectWithId(_to->id, false))
        MovementOperations::KeepWithinGrid(level, *moved); // shortens the path of the object or its group
}

} // namespace warren
