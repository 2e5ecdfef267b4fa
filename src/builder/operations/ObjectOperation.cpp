/*
 * Looks up the object by id when applied, then leaves the change to the subclass.
 */
#include "builder/operations/ObjectOperation.h"

#include "builder/EditedLevel.h"

namespace warren {

void ObjectOperation::Apply(EditedLevel& level) {
    if (const TileObjectPtr object = level.definition.TileObjectWithId(_id, false))
        Change(level, object);
}

} // namespace warren
